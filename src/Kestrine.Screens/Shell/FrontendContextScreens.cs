/*
 * Gathers the menus' screens by letting the features add theirs in list order. GameStart also
 * builds one to read templates ahead.
 */
namespace Kestrine.Screens.Shell;

/// <summary>Screens of the menus.</summary>
public sealed class FrontendContextScreens : ContextScreens
{
    public FrontendContextScreens(
        VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig, IReadOnlyList<Feature> features) : base(vantorFactory)
    {
        foreach (var feature in features) feature.AddFrontendScreens(this, gameConfig.Data.UIConfig.Screens);
    }
}
