/*
 * Registers the song searcher and the debug screen for a session; the screen gets the searcher by
 * injection.
 */
using Kestrine.Workshop.MusicKit;

[assembly: Feature<MusicKitToolsFeature>]

namespace Kestrine.Workshop.MusicKit;

public sealed class MusicKitToolsFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<MusicKitSongSearcher>();
        container.Bind<MusicKitDebugScreen>();
    }
}
