#pragma once

#include "media/pictures/VisibleCatalogSpriteView.h"

namespace Dravelin {

/// Puts on a catalogue view the picture that a table of the manifest gives for some id, as soon as the manifest is
/// there. An id without a picture is not looked up again until it is bound anew.
class MappedImageBinding : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::VisibleCatalogSpriteView, view)

public:
    void Configure(VisibleCatalogSpriteView* target);
    void SetSource(AssetSource value);
    Q_INVOKABLE void Clear();

    bool HasBinding() const { return m_assigned; }
    std::exception_ptr MappingError() const { return m_mappingError; }

protected:
    virtual std::optional<QString> LookUp(const AssetCatalogRegistry& registry) const = 0;
    virtual QString UnmappedMessage() const = 0;
    virtual void ReportUnmapped() {}

    /// Stores what is to be shown in `identity`, and looks it up unless it is what is shown already.
    template <class Identity>
    void Assign(Identity& identity, Identity next) {
        if (m_resolved && identity == next)
            return;
        Clear();
        identity = next;
        m_assigned = true;
        Resolve();
    }
    /// Logs the mapping error, and shows the notice if `nextToast` lets it pass.
    void Warn(const char* area, Throttle& nextToast, const QString& notice) const;

    void OnShown() override { Resolve(); }
    void OnFrame() override;

private:
    void Resolve();

    AssetSource m_source;
    bool m_assigned = false;
    bool m_resolved = false;
    Throttle m_nextCheck{0.1};
    std::exception_ptr m_mappingError;
};

} // namespace Dravelin
