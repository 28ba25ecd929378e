using Kestrine.Game.Tutorials;
using Kestrine.Screens.FirstRun;

[assembly: Feature<FirstRunFeature>]

namespace Kestrine.Screens.FirstRun;

/// <summary>What a new player meets before the menus.</summary>
public sealed class FirstRunFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<QuestionnaireController>().Lazy();
        container.BindCollection<IActionRunner>().From<ShowQuestionnaireActionRunner>();
        container.BindCollection<IActionRunner>().From<ShowFtueSelectSongActionRunner>();
    }
}
