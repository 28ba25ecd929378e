namespace Kestrine.Game.Widgets;

/// <summary>Covers something that the player can't use yet. A tap shows the reason, if there is a text for it.</summary>
public sealed class LockedElement : Component
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] UIButton button = null!;
    [Authored] uint popuptextId = 0;

    PopupText? popupText;

    [Inject]
    void OnInject()
    {
        if (popuptextId != 0) Initialise(popuptextId);
    }

    /// <summary>Sets the text that a tap shows. Other listeners of the button are removed.</summary>
    public void Initialise(uint popupTextId)
    {
        button.ClearListener();
        button.AddListener(Explain);
        popupText = gameConfig.GetPopupTextById(popupTextId);
        button.Interactable = popupTextId != 0;
        // Without a text, taps go through to what lies below.
        if (button.Get<Graphic>() is { } picture && picture) picture.Touchable = popupTextId != 0;
    }

    void Explain()
    {
        if (popupText != null) eventBus.Fire(new ShowPopupEvent(null, popupText.TitleLoc, popupText.DescriptionLoc));
    }
}
