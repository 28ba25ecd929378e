namespace Kestrine.Play.Flow;

/// <summary>
/// The screens of a play. They and the game controller depend on each other, so they are in the same context. Features add more screens.
/// </summary>
public sealed class RhythmGameContextScreens : ContextScreens
{
    public RhythmGameContextScreens(
        VantorFactory vantorFactory, GameConfig gameConfig, IReadOnlyList<Feature> features) : base(vantorFactory)
    {
        var screens = gameConfig.UIConfig.Screens;
        Add<RhythmGameAccuracyFeedback>(screens.RhythmGameAccuracyFeedbackUI, ScreenLayer.HUD, 0, ScreenCreationType.CreateOnDemand);
        Add<RhythmGameIntroHUD>(screens.RhythmGameIntroHUD, ScreenLayer.HUD, 1, ScreenCreationType.CreateOnDemand);
        Add<RhythmGamePauseConfirmationScreen>(
            screens.RhythmGameHUDConfirmationScreen, ScreenLayer.Top, 3, ScreenCreationType.CreateOnDemand);
        Add<RhythmGameMissedUI>(screens.RhythmGameMissedUI, ScreenLayer.HUD, 2, ScreenCreationType.CreateOnDemand);
        foreach (var feature in features) feature.AddPlayScreens(this, screens);
    }
}
