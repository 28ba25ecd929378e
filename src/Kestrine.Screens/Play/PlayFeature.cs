using Kestrine.Game.Tutorials;
using Kestrine.Screens.Home;
using Kestrine.Screens.Play;

[assembly: Feature<PlayFeature>]

namespace Kestrine.Screens.Play;

/// <summary>Starts plays, and shows their results.</summary>
public sealed class PlayFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<PlaySetups>().And<IPlaySetups>().Lazy();
        container.BindCollection<IActionRunner>().From<GoToRhythmGameActionRunner>();
    }

    public override void BindPlay(DiVantorContainer container)
    {
        container.Bind<PlayEnding>().Lazy();
        container.Bind<NextPlay>().Lazy();
    }
}
