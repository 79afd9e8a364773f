#include "interaction/offers/ZiveProposalPanel.h"

#include "game/board/GamePlayManager.h"
#include "interaction/offers/OfferOptions.h"
#include "scenarios/details/DetailValue.h"

namespace Dravelin::NewScenariosClient {
namespace {

struct Part {
    QStringView ability;
    /// Where the private details hold what was answered.
    const char* member;
    const char* caption;
};

constexpr std::array<Part, 4> Parts{{
    {u"zive.proposal-first", "First", "مدافع اول"},
    {u"zive.proposal-second", "Second", "مدافع دوم"},
    {u"zive.proposal-origin", "Origin", "آغازکننده رأی"},
    {u"zive.proposal-direction", "Clockwise", "جهت رأی‌گیری"},
}};

bool IsPart(const InteractionOffer& offer) {
    return std::ranges::find(Parts, offer.AbilityId, &Part::ability) != Parts.end();
}

/// The answers that the server has.
DetailValue DraftOf(const InteractionDomain& domain) {
    return DetailValue(domain.Details)["Draft"];
}

QString SavedText(DetailValue answer) {
    if (const std::optional<bool> isClockwise = answer.Flag())
        return *isClockwise ? "ساعتگرد" : "پادساعتگرد";
    return answer.Seat();
}

QVariantList OptionsOf(const InteractionOffer& offer) {
    QVariantList options;
    for (const int seat : offer.AllowedTargets)
        options += SeatOption(seat, QString::number(seat + 1));
    for (const InteractionOption& option : offer.Options)
        options += ChoiceOption(option);
    return options;
}

/// The caption of a part that is not asked for now.
QString RestingCaption(const Part& part, const QString& saved, bool isPaused) {
    if (!saved.isEmpty())
        return part.caption + (" — " + saved);
    const bool waitsForOthers = part.member == QByteArrayView("Origin") && !isPaused;
    return part.caption + QString(waitsForOthers ? " — پس از تعیین دو مدافع" : "");
}

} // namespace

QML_COMPONENT(ZiveProposalPanel)

bool ZiveProposalPanel::Takes(const InteractionOffer& offer) const {
    return m_window > 0 && IsPart(offer);
}

qint64 ZiveProposalPanel::ActiveWindow() const {
    const auto state = m_controller->CanInteract() ? m_controller->Current() : nullptr;
    if (!state || state->Scenario.Id != GameMode::Zive || state->PublicState.Finished || !state->Private)
        return 0;
    const InteractionDomain& domain = state->Private->Domain;
    if (domain.Moderator || !domain.Controls || !DraftOf(domain).IsObject())
        return 0;

    const qint64 window = domain.Controls->Id;
    if (const auto named = domain.Details.find("ProposalWindowId"); named != domain.Details.end())
        return named->is_number_integer() && *named == window ? window : 0;
    const bool isOffered = std::ranges::any_of(
        domain.Offers, [&](const InteractionOffer& offer) { return offer.WindowId == window && IsPart(offer); });
    return isOffered || (window == m_window && state->GameInstanceId == m_game) ? window : 0;
}

void ZiveProposalPanel::Refresh() {
    const qint64 window = ActiveWindow();
    const QUuid game = window > 0 ? m_controller->Current()->GameInstanceId : QUuid();
    if (window != m_window || game != m_game) {
        Close();
        destroy(m_launcher);
        m_window = window;
        m_game = game;
        m_openedThisWindow = false;
    }
    if (window == 0)
        return;
    if (!m_launcher)
        m_launcher = instantiate(templateLauncher, GamePlayManager::instance->parentAction);
    RefreshRows();
    const bool isAsked = std::ranges::any_of(std::views::iota(0, int(Parts.size())), [&](int row) {
        const InteractionOffer* offer = OfferOf(row);
        return offer && CanAnswer(*offer);
    });
    if (isAsked && !m_openedThisWindow)
        Open();
}

const InteractionOffer* ZiveProposalPanel::OfferOf(int row) const {
    const QList<InteractionOffer>& offers = m_controller->Current()->Private->Domain.Offers;
    const auto offer = std::ranges::find_if(offers, [&](const InteractionOffer& each) {
        return each.WindowId == m_window && each.AbilityId == Parts[row].ability;
    });
    return offer != offers.end() ? &*offer : nullptr;
}

bool ZiveProposalPanel::CanAnswer(const InteractionOffer& offer) const {
    QString refusal;
    return m_controller->SelectionRemainingMs(offer) > 0 && m_controller->CanSubmitOffer(offer.Id, refusal);
}

int ZiveProposalPanel::SecondsLeft() const {
    const InteractionPublicState& table = m_controller->Current()->PublicState;
    return SecondsIn(table.Paused ? table.RemainingMs : m_controller->PublicRemainingMs());
}

void ZiveProposalPanel::RefreshRows() {
    const auto state = m_controller->Current();
    const DetailValue draft = DraftOf(state->Private->Domain);
    const bool isPaused = state->PublicState.Paused;
    const QList<InteractionOffer>& offers = state->Private->Domain.Offers;
    const bool isPending = std::ranges::any_of(
        offers, [&](const InteractionOffer& offer) { return IsPart(offer) && m_controller->IsOfferPending(offer.Id); });
    m_secondsShown = SecondsLeft();

    QVariantList described;
    bool isComplete = true;
    for (int row = 0; row < int(Parts.size()); ++row) {
        const Part& part = Parts[row];
        const InteractionOffer* offer = OfferOf(row);
        const QString saved = SavedText(draft[part.member]);
        isComplete &= !saved.isEmpty();

        described += QVariantMap{{"caption", offer ? part.caption : RestingCaption(part, saved, isPaused)},
                                 {"options", offer ? OptionsOf(*offer) : QVariantList()},
                                 {"canAct", offer && !isPending && m_secondsShown > 0 && CanAnswer(*offer)}};
    }
    Publish(rows, described);
    Publish(timeLeft, "زمان: " + SecondsText(m_secondsShown));
    Publish(status, isPaused                                             ? "بازی متوقف است"
                    : isPending                                          ? "در انتظار پاسخ سرور"
                    : isComplete && std::ranges::none_of(offers, IsPart) ? "پیشنهاد شما ثبت شد"
                                                                         : "");
}

void ZiveProposalPanel::OnFrame() {
    if (m_window > 0 && m_controller && m_controller->CanInteract() && SecondsLeft() != m_secondsShown)
        RefreshRows();
}

void ZiveProposalPanel::Open() {
    if (m_window == 0)
        return;
    m_openedThisWindow = true;
    show(element());
}

void ZiveProposalPanel::Choose(int row, const QVariant& value) {
    const InteractionOffer* offer = m_controller->CanInteract() && m_window > 0 ? OfferOf(row) : nullptr;
    if (!offer || !rows[row].toMap()["canAct"].toBool())
        return;
    const bool isChoice = value.typeId() == QMetaType::QString;
    QString refusal;
    if (!m_controller->TrySubmitOffer(offer->Id,
                                      isChoice ? InteractionDecision{.Choice = value.toString()}
                                               : InteractionDecision{.Target = value.toInt()},
                                      refusal))
        emit rejected(refusal);
}

} // namespace Dravelin::NewScenariosClient
