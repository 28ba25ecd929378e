/*
 * Lets the features add their screens, in list order, while the object is constructed, using the
 * screen configuration of that moment.
 */
namespace Kestrine.Screens.Shell;

/// <summary>Screens that the menus and a play share.</summary>
public sealed class SessionContextScreens : ContextScreens
{
    public SessionContextScreens(
        VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig, IReadOnlyList<Feature> features) : base(vantorFactory)
    {
        foreach (var feature in features) feature.AddSessionScreens(this, gameConfig.Data.UIConfig.Screens);
    }
}
