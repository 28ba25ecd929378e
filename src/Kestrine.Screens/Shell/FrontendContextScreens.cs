using Kestrine.Screens.Popups;
using Kestrine.Screens.SongList;

namespace Kestrine.Screens.Shell;

/// <summary>Screens of the menus. Higher numbers lie above lower ones of the same layer.</summary>
public sealed class FrontendContextScreens : ContextScreens
{
    public FrontendContextScreens(VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig) : base(vantorFactory)
    {
        var screens = gameConfig.Data.UIConfig.Screens;
        Add<BeatmapSongListScreen>(screens?.DebugSongListScreen, ScreenLayer.Bottom, 1);
        Add<InfoPopupDialog>(screens?.InfoPopupDialog, ScreenLayer.Dialog, 4, ScreenCreationType.CreateOnDemand);
    }
}
