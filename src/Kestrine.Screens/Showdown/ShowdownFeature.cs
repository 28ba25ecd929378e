using Kestrine.Screens.Showdown;

[assembly: Feature<ShowdownFeature>]

namespace Kestrine.Screens.Showdown;

/// <summary>An hour among rivals: a room with a board, and a wheel of prizes for the tickets that a place there brings.</summary>
public sealed class ShowdownFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<SongLeaderboardOutOfDateEvent>();
        container.Bind<LiveOpsLeaderboardEventsClient>();
    }
}
