#pragma once

/// What more than one link says to the player.
namespace Dravelin::Notices {

inline constexpr auto NotConnected = "ارتباط اینترنتی شما برقرار نیست!";
inline constexpr auto ConnectionError = "خطا در ارتباط اینترنتی شما!";
inline constexpr auto Unreachable = "اتصال به سرور برقرار نشد؛ دوباره تلاش کنید.";
inline constexpr auto NoAnswer = "پاسخی از سرور نرسید؛ دوباره تلاش کنید.";
inline constexpr auto LoginRefused = "سرور ورود شما را نپذیرفت؛ دوباره وارد حساب خود شوید.";
inline constexpr auto InvalidInput =
    "پیام ساخت اتاق معتبر نیست؛ متن‌های ورودی را بررسی کنید.";
inline constexpr auto RoomRemoved = "این اتاق حذف شد!";
inline constexpr auto MissedStart =
    "بازی این اتاق بدون شما شروع شده است؛ می‌توانید از اتاق خارج شوید.";

} // namespace Dravelin::Notices
