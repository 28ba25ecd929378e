using System.Collections;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Profile;

/// <summary>Lets the player choose an emote, which the caller then sends.</summary>
public sealed class EmojiSelectorDialog : UIDialog
{
    public const string EmojiSelectedState = "EmojiSelected";
    const double SecondsBeforeFlight = 0.05;
    const uint LockedPopupText = 1;

    [Inject] readonly UserEmojis userEmojis = null!;
    [Inject] readonly FrontendStateData frontendStateData = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;

    /// <summary>The element for an emote. It is copied for each emote.</summary>
    [Authored] EmojiSelectorElement elementPrefab = null!;
    [Authored] EmojiElement? selectedEmojiElement = null;
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton selectButton = null!;
    [Authored] TamberText? targetNameLabel = null;
    [Authored] SongInfoElement? songInfo = null;
    /// <summary>Whether the menus behind the dialog are blurred. During a play, the background is never blurred.</summary>
    [Authored] bool canBlurBackground = true;
    /// <summary>Covers the menus if they aren't blurred.</summary>
    [Authored] CanvasGroup? noBlurBackgroundCanvas = null;
    /// <summary>The animations that fade <see cref="noBlurBackgroundCanvas"/> in and out.</summary>
    [Authored] CanvasGroupFadeCustomAction? fadeBgInAction = null, fadeBgOutAction = null;
    /// <summary>Hides everything except the chosen emote.</summary>
    [Authored] FlowMotion? actualAnimateOut = null;
    /// <summary>Played when the emote is sent, and flies away.</summary>
    [Authored] FlowMotion? bragSentAnimation = null;
    /// <summary>Played when the player taps an emote that is still locked.</summary>
    [Authored] FlowMotion? showLockedPopup = null;
    [Authored] TamberText? lockedDescription = null;

    SongCollectionGridElement<EmojiSelectorElement, EmojiTemplate> emojiElements = null!;
    Action<EmojiTemplate>? onEmojiSelected;
    EmojiTemplate? selectedEmoji;

    [Inject]
    void Listen()
    {
        emojiElements = new(vantorFactory, coroutineRunner);
        selectButton.AddListener(HandleSelect);
        AddExits(closeButtons);
    }

    /// <param name="targetName">The recipient's name. Empty if the emote is for everybody.</param>
    public void Setup(string targetName, Action<EmojiTemplate> onEmojiSelected)
    {
        this.onEmojiSelected = onEmojiSelected;
        if (targetNameLabel) targetNameLabel.SetLocalisedText(targetName);
        // Emotes for everybody don't refer to a song.
        var beatmap = targetName == "" ? null : frontendStateData.SelectedBeatmap;
        GameObjectUtils.SetActiveIfExists(songInfo, beatmap != null);
        if (songInfo && beatmap != null) songInfo.Setup(beatmap);
        SetupBackground(isInMenus: appStateMonitor.appState == AppStateType.Frontend);
        HandleEmojiSelected(null);
    }

    void SetupBackground(bool isInMenus)
    {
        SetShouldBlurBackground(canBlurBackground && isInMenus);
        var isVeiled = isInMenus && !canBlurBackground;
        // If the template has no layer to cover the menus, the fade animations aren't changed.
        if (isVeiled && !noBlurBackgroundCanvas) return;
        var background = isVeiled ? noBlurBackgroundCanvas : null;
        if (noBlurBackgroundCanvas) noBlurBackgroundCanvas.Alpha = background ? 1 : 0;
        if (fadeBgInAction) fadeBgInAction.CanvasGroup = background;
        if (fadeBgOutAction) fadeBgOutAction.CanvasGroup = background;
    }

    void HandleEmojiSelected(EmojiTemplate? emoji)
    {
        selectedEmoji = emoji;
        if (selectedEmojiElement) selectedEmojiElement.Setup(emoji, HandleLockedEmojiSelected);
        selectButton.Interactable = emoji != null;
        if (!state) return;
        state.Setup();
        state[EmojiSelectedState] = emoji != null;
    }

    void HandleLockedEmojiSelected(EmojiTemplate _)
    {
        if (lockedDescription && gameConfig!.GetPopupTextById(LockedPopupText)?.DescriptionLoc is { } description)
            lockedDescription.SetLoc(TamberLang.GetTranslator(description).Bind("medals", "0"));
        if (showLockedPopup) showLockedPopup.PlayFromStart();
    }

    protected override IEnumerator TransitionIn()
    {
        IReadOnlyList<EmojiTemplate> emojis = userEmojis.UnlockedEmojis;
        if (emojis.Count == 0) emojis = gameConfig!.EmojiSettings.StartingEmojis;
        emojiElements.Setup(
            emojis, elementPrefab, (element, emoji) => element.Setup(emoji, HandleEmojiSelected, HandleLockedEmojiSelected));
        return base.TransitionIn();
    }

    void HandleSelect()
    {
        if (selectedEmoji != null && State == ScreenState.Active) coroutineRunner.StartCoroutine(HandleSelectCoroutine(selectedEmoji));
    }

    IEnumerator HandleSelectCoroutine(EmojiTemplate emoji)
    {
        using (eventBus.LockInteraction("EmojiDialog"))
        {
            onEmojiSelected?.Invoke(emoji);
            if (actualAnimateOut) actualAnimateOut.PlayFromStart();
            if (bragSentAnimation)
            {
                yield return new WaitSeconds(SecondsBeforeFlight);
                yield return bragSentAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
            }
        }
        if (this) TryClose();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        onEmojiSelected = null;
        selectedEmoji = null;
        if (bragSentAnimation) bragSentAnimation.RestoreToOriginalState();
        if (actualAnimateOut) actualAnimateOut.RestoreToOriginalState();
    }
}
