#include "data/rules/rules.h"
#include "engine/assets/manifest.h"
#include "world/areas/area_plan.h"

namespace tundrel::rules {

/// Each market of the story has its place on the map of its land, and each drawing there exists.
void CheckAreas(const DataBook& book, Findings& findings) {
    const auto isDrawn = [](const std::string& name) {
        return name.empty() || engine::Manifest::Get().BundleOf(engine::archive::Kind::Sprites, name);
    };
    for (const auto& [number, missions] : book.tables->biomMissionInfoTable.BiomMissionInfo) {
        const std::string area = "AreaMap" + std::to_string(number);
        const Place at(findings, "areas/" + area + ".txt");
        try {
            const auto& plan = AreaPlan::Of(area);
            const int places = int(plan.markets.size()), needed = missions.TradingMissionInfoData.Count();
            if (places < needed) at.Wrong("mission ", places + 1, " has no place");
            if (places > needed) at.Wrong("place ", needed + 1, " has no mission");
            for (int i = 0; i < places; ++i)
                for (const auto& drawing : {plan.markets[std::size_t(i)].scene, plan.markets[std::size_t(i)].goods})
                    if (!isDrawn(drawing)) (at / (i + 1)).Wrong("nobody has drawn ", drawing);
        } catch (const AreaPlan::Error& error) {
            findings.emplace_back(error.what());
        }
    }
}

}  // namespace tundrel::rules
