namespace Kestrine.Game.Widgets;

/// <summary>Lies over what the player can't use yet. A tap tells why, where there is a text for it.</summary>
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
        button.AddListener(() =>
        {
            if (popupText != null) eventBus.Fire(new ShowPopupEvent(null, popupText.TitleLoc, popupText.DescriptionLoc));
        });
        if (popuptextId != 0) Initialise(popuptextId);
    }

    public void Initialise(uint popupTextId)
    {
        popupText = Array.Find(gameConfig.PopupText, text => text.id == popupTextId);
        button.Interactable = popupText != null;
        // With nothing to say, it leaves taps to what lies below.
        if (button.Get<Graphic>() is { } picture && picture) picture.Touchable = popupText != null;
    }
}
