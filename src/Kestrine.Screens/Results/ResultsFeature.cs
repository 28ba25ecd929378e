using Kestrine.Screens.Continue;
using Kestrine.Screens.Results;

[assembly: Feature<ResultsFeature>]

namespace Kestrine.Screens.Results;

/// <summary>
/// Adds the screens at the end of a play: the results, and the question whether to continue. They are created each time they are needed.
/// </summary>
public sealed class ResultsFeature : Feature
{
    public override void BindPlay(DiVantorContainer container) => container.BindSignal<AddCashResultAmount>();

    public override void AddPlayScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<SongResultsScreen>(
            templates.RhythmGameResultsScreen, ScreenLayer.Top, 1, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
        screens.Add<RhythmGameContinueScreen>(
            templates.RhythmGameContinueScreen, ScreenLayer.Top, 2, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
        screens.Add<FriendBragResultsScreen>(templates.FriendBragResultsFlowScreen, ScreenLayer.Top, 1, ScreenCreationType.CreateOnDemand,
            ScreenPersistenceType.NeverPersist);
    }
}
