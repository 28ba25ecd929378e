using Kestrine.Screens.Menu;
using Kestrine.Screens.Shuffle;

[assembly: Feature<ShuffleFeature>]

namespace Kestrine.Screens.Shuffle;

/// <summary>Adds the buttons and swipes with which the player goes through their songs on the home screen.</summary>
public sealed class ShuffleFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<MovedToNextShufflePlayBeatmapEvent>();
        container.BindSignal<MovedToPreviousShuffleBeatmapSongEvent>();
        container.BindSignal<RefreshShuffleBeatmapVisualsEvent>();
        container.Bind<ShufflePlayModel>();
        container.Bind<ShufflePlayPickers>();
        container.Bind<ShufflePlayController>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<ShufflePlayFrontendController>();
        container.BindCollection<IHomePopup>().From<AutoShuffle>();
    }
}
