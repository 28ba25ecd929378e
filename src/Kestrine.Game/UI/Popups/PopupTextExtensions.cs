namespace Kestrine.Game.UI.Popups;

public static class PopupTextExtensions
{
    const uint CannotAffordEnergy = 15;

    public static PopupText? GetPopupTextById(this GameConfig gameConfig, uint id) =>
        Array.Find(gameConfig.PopupText, text => text.id == id);

    /// <summary>Tells the player that they lack the energy for a play. Nothing is shown if the configuration has no text for it.</summary>
    public static void ShowCannotAffordEnergyPopupText(this EventBus eventBus, Action? onAcknowledged = null)
    {
        if (Config.GameConfig.GetPopupTextById(CannotAffordEnergy) is { } popup)
            eventBus.Fire(new ShowPopupEvent(null, popup.TitleLoc, popup.DescriptionLoc, onAcknowledged));
        else onAcknowledged?.Invoke();
    }
}
