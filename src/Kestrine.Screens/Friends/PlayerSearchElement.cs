using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Screens.Popups;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Friends;

/// <summary>Finds players by their name, or by name and number. The search starts when the player has typed nothing for a moment.</summary>
public sealed class PlayerSearchElement : UIElement
{
    [Inject] readonly Signal<AddFriendEvent> addFriend = null!;
    [Inject] readonly Signal<SearchPlayersByNameEvent> searchPlayer = null!;
    [Inject] readonly Signal<SearchPlayersByNameResultsEvent> searchResults = null!;
    [Inject] readonly Signal<PlayerSearchResultsClearEvent> clearSearch = null!;
    [Inject] readonly PlayerNamingUtils namingUtils = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberTextInputField? inputField = null;
    [Authored(Inline = true)] readonly InputFieldCover cover = new();
    [Authored] SceneObject searchToggle = null!;
    [Authored] TamberText searchStatus = null!;
    [Authored] UIButton inputFilledClearButton = null!;
    /// <summary>
    /// The first is visible while there is a status text, the second while the field contains text, and the third while the player types.
    /// </summary>
    [Authored] SceneObject? searchStatusToggle = null, inputFilledToggle = null, inputActiveToggle = null;

    string searchingTerm = "";
    Routine? currentSearchWait;
    /// <summary>
    /// Whether to clear the field in the next update. Set when a friend request is sent or accepted, even while another page hides this
    /// one.
    /// </summary>
    bool needsClearing;

    protected override void OnStarted()
    {
        if (inputField) ListenTo(inputField);
        inputFilledClearButton.AddListener(() =>
        {
            DoClearInput();
            if (inputField) inputField.Focus();
        });
        addFriend.Add(_ => needsClearing = true, this);
        searchToggle.Active = false;
        SetStatusText(null);
        UpdateInputFilledState();
    }

    void ListenTo(TamberTextInputField input)
    {
        input.ClearText();
        cover.LeadInto(input);
        input.Changed += text =>
        {
            KillDelayedSearch();
            currentSearchWait = StartRoutine(WaitThenSearch(text));
            UpdateInputFilledState();
        };
        input.Submitted += DoSearch;
        input.Ended += text =>
        {
            // A player who has left the field won't type on, so the search begins at once.
            if (currentSearchWait != null && IsActiveAndEnabled) DoSearch(text);
        };
    }

    protected override void OnUpdate()
    {
        var isTyping = inputField && inputField.IsFocused;
        GameObjectUtils.SetActiveIfExists(inputActiveToggle, isTyping);
        cover.SetTyping(isTyping);
        if (!needsClearing) return;
        needsClearing = false;
        DoClearInput();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Starts the delay before the search again, since leaving the page has interrupted it.
        if (currentSearchWait != null && inputField) currentSearchWait = StartRoutine(WaitThenSearch(inputField.Text));
    }

    protected override void OnDisabled() => searchToggle.Active = false;

    IEnumerator WaitThenSearch(string input)
    {
        yield return new WaitSeconds(gameConfig.TopOfFunnelConfig.SocialConfig?.PlayerSearchTimeout ?? 0);
        currentSearchWait = null;
        DoSearch(input);
    }

    void KillDelayedSearch()
    {
        searchToggle.Active = false;
        currentSearchWait?.Stop();
        currentSearchWait = null;
    }

    public void DoSearch(string term)
    {
        term = term.TrimEnd().ToLowerInvariant();
        KillDelayedSearch();
        UpdateStatusForSearchTerm(term);
        if (term.Length == 0 || !namingUtils.IsValid(term)) return;
        searchToggle.Active = true;
        searchingTerm = term;
        searchPlayer.Dispatch(new(term, OnSearchPlayersResult));
    }

    /// <summary>Passes on the players that were found. Ignores the results of an earlier search.</summary>
    void OnSearchPlayersResult(SearchPlayersByNameResultsEvent found)
    {
        if (!this || found.searchTerm != searchingTerm) return;
        searchToggle.Active = false;
        searchResults.Dispatch(found);
    }

    void UpdateStatusForSearchTerm(string term) =>
        SetStatusText(term.Length > 0 && namingUtils.GetConfig() != null ? GetInvalidDescription(term) : null);

    void SetStatusText(TamberLangTranslator? text)
    {
        if (text != null) searchStatus.SetLoc(text);
        else searchStatus.ClearLoc();
        GameObjectUtils.SetActiveIfExists(searchStatusToggle, text != null);
    }

    TamberLangTranslator? GetInvalidDescription(string name) => namingUtils.GetValidState(name) switch
    {
        PlayerNamingUtils.ValidState.Invalid_Null => TamberLang.GetTranslator("player-search-no-name-entered"),
        PlayerNamingUtils.ValidState.Invalid_TooShort =>
            TamberLang.GetTranslator("player-search-too-short").Bind("minCharacters", namingUtils.MinLength),
        PlayerNamingUtils.ValidState.Invalid_TooLong =>
            TamberLang.GetTranslator("player-search-too-long").Bind("maxCharacters", namingUtils.MaxLength),
        PlayerNamingUtils.ValidState.Invalid_Characters => TamberLang.GetTranslator("player-search-invalid-characters"),
        _ => null,
    };

    void UpdateInputFilledState()
    {
        if (!inputField) return;
        var isFilled = inputField.Text.Length > 0;
        inputFilledClearButton.Object.Active = isFilled;
        GameObjectUtils.SetActiveIfExists(inputFilledToggle, isFilled);
        if (isFilled) return;
        SetStatusText(null);
        searchingTerm = "";
        clearSearch.Dispatch(default);
    }

    void DoClearInput()
    {
        if (inputField) inputField.ClearText();
        KillDelayedSearch();
        UpdateInputFilledState();
    }
}

/// <summary>A button that copies the player's own name and number, so that others can find them.</summary>
public sealed class PlayerNameCopy : UIElement
{
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;

    [Authored] UIButton CopyButton = null!;
    [Authored] TamberText? tag = null;

    protected override void OnStarted() => CopyButton.AddListener(() =>
    {
        Clipboard.Text = basicInfo.UniqueName;
        analytics.TrackEvent(analytics.GetEvent(SocialCopyTagEvent).Add(copy_source, "hub"));
        screenManager.ShowWarning(TamberLang.GetTranslator("menu-profile-copiedtag").Bind("name", basicInfo.UniqueName));
    });

    [Inject]
    void Listen(Signal<BasicProfileInfoChangedEvent> profileChanged) => profileChanged.Add(_ => Refresh(), this);

    protected override void OnEnabled() => Refresh();

    void Refresh()
    {
        // Others can't search for a player without a name.
        CopyButton.Interactable = basicInfo.Name.Length > 0;
        if (!tag) return;
        if (CopyButton.Interactable) tag.SetLocalisedText(basicInfo.UniqueName);
        else tag.SetLoc("player-nameless");
    }
}
