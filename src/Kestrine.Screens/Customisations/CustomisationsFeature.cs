using Kestrine.Screens.Customisations;
using Kestrine.Screens.Menu;

[assembly: Feature<CustomisationsFeature>]

namespace Kestrine.Screens.Customisations;

/// <summary>What the player can customise: track skins, the avatar, the banner and emotes.</summary>
public sealed class CustomisationsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindCollection<IMenuTab>().From<CustomisationsScreenController>();
        // Needed for the preview of track skins, which uses the same parts as the track in a play.
        container.InstantiateAndBind<RhythmGameMaterialProvider>(
            RhythmGameInstaller.FindOriginal(Config.GameConfig.GameplayAssets.RhythmGameMaterialProvider)).Lazy();
        container.BindCollection<IMenuTabBadge>().From<NewCosmeticsBadge>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<CustomisationsScreen>(templates.CustomisationsScreen, ScreenLayer.Top, 0);
        screens.AddDialog<CallingCardUnlockedDialog>(templates.CallingCardUnlockedDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<EmoteUnlockedDialog>(templates.EmoteUnlockedDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<TrackSkinPreviewDialog>(templates.TrackSkinSelectionDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
