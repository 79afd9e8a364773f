#pragma once

#include "core/Record.h"

/// The guide to the scenarios and their roles, as the backend publishes it.
namespace Dravelin::Guide {

/// In the order of the list's tabs.
enum class GuideSort {
    Newest,
    HotOverall,
    TrendOverall,
    TrendDaily,
    TrendWeekly,
    MostDerazWins,
    MostCitizensWins,
    MostIndependentWins,
};
constexpr std::array<std::string_view, 8> NamesOf(GuideSort) {
    return {"Newest",      "HotOverall",    "TrendOverall",     "TrendDaily",
            "TrendWeekly", "MostDerazWins", "MostCitizensWins", "MostIndependentWins"};
}

/// The picture of a scenario or role, from one of two sources.
struct GuideImage {
    /// A number in the asset catalogue.
    std::optional<int> Preset;
    /// Where in the web it lies, unless it is blank.
    QString Url;

    static void Fields(auto& self, auto&& field) {
        field("imagePresetId", self.Preset | AtLeast(0));
        field("imageUrl", self.Url | OrDefault() | UpTo(500));
    }
    std::string_view Contradiction() const {
        return Preset.has_value() == Url.trimmed().isEmpty() ? "" : "must have one picture";
    }
    bool operator==(const GuideImage&) const = default;
};

struct GuideScenario {
    enum Approvals { TrialApproval = 1, FullApproval = 2 };

    int Id = 0;
    /// 0 for the game's own.
    int CreatorId = 0;
    /// From -2; anything below a trial approval is not public.
    int Approval = 0;
    bool Official = false;
    QString Title;
    QString Creator;
    QString Description;
    GuideImage Image;
    qint64 Plays = 0;
    qint64 Views = 0;
    qint64 Score = 0;
    qint64 CityWins = 0;
    qint64 DerazWins = 0;
    qint64 IndependentWins = 0;
    /// These two come only with the scenario's own guide.
    QString Guide;
    QString UpdatedAt;

    static void Fields(auto& self, auto&& field) {
        field("scenarioId", self.Id | AtLeast(0));
        field("creatorUserId", self.CreatorId | AtLeast(0));
        field("approvalStatus", self.Approval | Within(-2, FullApproval));
        field("isOfficial", self.Official);
        field("title", self.Title);
        field("creatorName", self.Creator | OrDefault());
        field("shortDescription", self.Description | OrDefault());
        GuideImage::Fields(self.Image, field);
        field("playCount", self.Plays | AtLeast(0));
        field("viewCount", self.Views | AtLeast(0));
        field("trendScore", self.Score | AtLeast(0));
        field("winCitizens", self.CityWins | AtLeast(0));
        field("winDeraz", self.DerazWins | AtLeast(0));
        field("winIndependent", self.IndependentWins | AtLeast(0));
    }
    std::string_view Contradiction() const {
        return Official == (CreatorId == 0) ? Image.Contradiction() : "has the wrong creator";
    }
    /// Without the long text, for a list.
    GuideScenario ToSummary() const {
        GuideScenario summary = *this;
        summary.Guide.clear();
        return summary;
    }
    bool operator==(const GuideScenario&) const = default;
};

enum class GuideSide { Citizen, Deraz, Independent };

struct GuideRole {
    /// Its number in its scenario.
    int Code = 0;
    GuideSide Side = GuideSide::Citizen;
    /// Its place in the list of roles; 0 in its own guide.
    int Order = 0;
    QString Name;
    GuideImage Image;
    /// Comes only with the role's own guide.
    QString Guide;

    static void Fields(auto& self, auto&& field) {
        field("sortOrder", self.Order);
        UnorderedFields(self, field);
    }
    static void UnorderedFields(auto& self, auto&& field) {
        field("roleCode", self.Code);
        field("side", self.Side | Within(0, 2));
        field("roleName", self.Name);
        GuideImage::Fields(self.Image, field);
    }
    std::string_view Contradiction() const { return Image.Contradiction(); }
    bool operator==(const GuideRole&) const = default;
};

/// A page of a list; pages count from 1.
template <class T>
struct GuidePage {
    static constexpr int Size = 20;

    int Number = 1;
    int Capacity = Size;
    QList<T> Items;
    bool More = false;

    static void Fields(auto& self, auto&& field) {
        field("page", self.Number);
        field("pageSize", self.Capacity | Within(Size, Size));
        field("items", self.Items | UpTo(Size));
        field("hasMore", self.More);
    }
    std::string_view Contradiction() const { return More && Items.isEmpty() ? "promises more than nothing" : ""; }
};

} // namespace Dravelin::Guide
