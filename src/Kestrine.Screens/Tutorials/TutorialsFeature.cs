using Kestrine.Game.Tutorials;
using Kestrine.Screens.Tutorials;

[assembly: Feature<TutorialsFeature>]

namespace Kestrine.Screens.Tutorials;

/// <summary>What tutorials show, and where they take the player.</summary>
public sealed class TutorialsFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<FtueBubbleTexts>();
        container.BindCollection<IActionRunner>().From<ShowTutorialPopupActionRunner>();
    }
}
