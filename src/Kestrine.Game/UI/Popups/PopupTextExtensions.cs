namespace Kestrine.Game.UI.Popups;

public static class PopupTextExtensions
{
    const uint CannotAffordEnergy = 15;

    public static PopupText? GetPopupTextById(this GameConfig gameConfig, uint id) =>
        Array.Find(gameConfig.PopupText, text => text.id == id);

    /// <summary>For a configuration in which plays cost energy. One without that text has nothing to say.</summary>
    public static void ShowCannotAffordEnergyPopupText(this EventBus eventBus, Action? onAcknowledged = null)
    {
        if (Config.GameConfig.GetPopupTextById(CannotAffordEnergy) is { } popup)
            eventBus.Fire(new ShowPopupEvent(null, popup.TitleLoc, popup.DescriptionLoc, onAcknowledged));
        else onAcknowledged?.Invoke();
    }
}
