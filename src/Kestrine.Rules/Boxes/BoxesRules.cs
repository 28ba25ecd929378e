/*
 * Registers the classes for boxes, cards, cases, star milestones and song picking with the
 * dependency injection, which fills fields marked with Inject, such as those of
 * BeatmapPickerSystem. A class that is to be injected needs a binding.
 */
namespace Kestrine.Rules.Boxes;

static class BoxesRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<GachaBoxSystem>();
        bindings.Bind<UserGachaBoxes>();
        bindings.Bind<CardGachaBoxSystem>();
        bindings.Bind<CasesSystem>();
        bindings.Bind<UserCases>();
        bindings.Bind<CampaignGachaBoxesSystem>();
        bindings.Bind<UserCampaignGachaBoxSlots>();
        bindings.Bind<PaidBoxOpening>();
        bindings.Bind<StarMilestonesSystem>();
        // Names the interface too, so that users can depend on IStarRoad alone.
        bindings.BindBoth<IStarRoad, UserStarMilestones>();
        bindings.Bind<StarMilestoneGachaBoxSystem>();
        bindings.Bind<UserStarMilestoneGachaBoxes>();
        bindings.Bind<TieredGachasSystem>();
        bindings.Bind<BeatmapPickerSystem>();
        bindings.Bind<DeluxeBeatmaps>();
        bindings.Bind<LikedBeatmapsSystem>();
        bindings.Bind<HardGates>();
    }
}
