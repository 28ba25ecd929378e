using Kestrine.Game.Tutorials;
using Kestrine.Screens.Tutorials;

[assembly: Feature<TutorialsFeature>]

namespace Kestrine.Screens.Tutorials;

/// <summary>Adds the popups of tutorials, and the texts that they can use.</summary>
public sealed class TutorialsFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<FtueBubbleTexts>();
        container.BindCollection<IActionRunner>().From<ShowTutorialPopupActionRunner>();
    }
}
