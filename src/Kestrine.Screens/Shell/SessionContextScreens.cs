using Kestrine.Screens.Calibration;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>Screens that the menus and a play share.</summary>
public sealed class SessionContextScreens : ContextScreens
{
    public SessionContextScreens(VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig) : base(vantorFactory)
    {
        var screens = gameConfig.Data.UIConfig.Screens;
        Add<ManualCalibrationNumericScreen>(screens?.ManualCalibrationNumericScreen, ScreenLayer.Dialog, 10, ScreenCreationType.CreateOnDemand);
        Add<WarningPopup>(screens?.WarningPopup, ScreenLayer.Dialog, 16, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.DestroyWhenContextDisabled);
        Add<ToasterScreen>(screens?.GenericToasterScreen, ScreenLayer.Dialog, 1000);
    }
}
