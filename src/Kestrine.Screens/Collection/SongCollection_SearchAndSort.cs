/*
 * Lets the player search, sort and reverse the song collection. Typed text goes through the song
 * search, and the result is dispatched as a SongCollection_SearchEvent, which
 * SongCollection_SongListFiller keeps as a set and applies when it next rebuilds its rows. The two
 * sort buttons keep no sort state of their own: they read SongCollectionFilterModel, and make
 * changes through SongCollectionFilterController.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Collection;

/// <summary>The search field. The list is updated while the player types.</summary>
public sealed class SongCollection_SearchElement : UIElement
{
    [Inject] readonly ClientSongListSearch search = null!;
    [Inject] readonly Signal<SongCollection_SearchEvent> searchEvent = null!;

    [Authored] TamberTextInputField? inputField = null;
    [Authored] UIButton inputFilledClearButton = null!;
    /// <summary>Visible while the field contains text, and while the player types in it.</summary>
    [Authored] SceneObject? inputFilledToggle = null, inputActiveToggle = null;
    [Authored(Inline = true)] readonly InputFieldCover cover = new();

    [Inject]
    void Listen(Signal<SongCollection_ClearSearchEvent> clearEvent)
    {
        if (inputField)
        {
            inputField.ClearText();
            // Subscribed after ClearText, so emptying the field during setup doesn't start a
            // search. That is also why the filled state has to be set by hand below.
            inputField.Changed += Search;
            cover.LeadInto(inputField);
        }
        ShowIsFilled(false);
        inputFilledClearButton.AddListener(() =>
        {
            Clear();
            // Focus returns to the field only after a tap on this button, so the player can type
            // the next search at once. A clear requested by the signal leaves the focus alone.
            if (inputField) inputField.Focus();
        });
        clearEvent.Add(_ => Clear(), this);
    }

    protected override void OnUpdate()
    {
        // Focus is polled each frame, so the toggle and the cover follow it however it was gained
        // or lost.
        var isTyping = inputField && inputField.IsFocused;
        GameObjectUtils.SetActiveIfExists(inputActiveToggle, isTyping);
        cover.SetTyping(isTyping);
    }

    /// <summary>Clears the field, whose change event then ends the search.</summary>
    void Clear()
    {
        if (inputField) inputField.ClearText();
    }

    void Search(string text)
    {
        ShowIsFilled(text.Length > 0);
        searchEvent.Dispatch(new(search.FindBeatmapsContainingText(text)));
    }

    void ShowIsFilled(bool isFilled)
    {
        inputFilledClearButton.Object.Active = isFilled;
        GameObjectUtils.SetActiveIfExists(inputFilledToggle, isFilled);
    }
}

/// <summary>A button that names what the songs are sorted by. A tap switches to the next criterion.</summary>
public sealed class SongCollection_SortTypeButton : UIElement
{
    /// <summary>
    /// The order of the entries is the order in which taps step through them.
    /// </summary>
    static readonly (SongSelectionSortCriteria Criteria, string TextId, string Fallback)[] Cycle =
    [
        (SongSelectionSortCriteria.Score, "sort-score", "Score"),
        (SongSelectionSortCriteria.Alpha, "sort-alpha", "Alphabetical"),
        (SongSelectionSortCriteria.AlphaArtist, "sort-artist", "Artist"),
        (SongSelectionSortCriteria.MostPlayed, "sort-mostplayed", "Most Played"),
        (SongSelectionSortCriteria.DateUnlocked, "sort-date-unlocked", "Date Unlocked"),
    ];

    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;

    [Authored] UIButton button = null!;
    [Authored] TamberText? text = null;

    /// <summary>
    /// Looked up from the model on each read. Gives -1 for a criterion without an entry in Cycle,
    /// and UpdateState can't index with that, so each criterion in use needs an entry.
    /// </summary>
    int Current => Array.FindIndex(Cycle, step => step.Criteria == filterModel.SortCriteria);

    [Inject]
    void Listen()
    {
        button.AddListener(() =>
        {
            // The remainder wraps the last entry to the first: from Date Unlocked, (4 + 1) % 5 = 0
            // selects Score.
            filterController.SetSortCriteria(Cycle[(Current + 1) % Cycle.Length].Criteria);
            UpdateState();
        });
        UpdateState();
    }

    void UpdateState()
    {
        var (_, textId, fallback) = Cycle[Current];
        if (text) text.SetLoc(textId, fallback);
    }
}

/// <summary>A button that shows and reverses the order of the songs.</summary>
public sealed class SongCollection_SortButton : UIElement
{
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;

    [Authored] UIButton button = null!;
    [Authored] FlowMultiToggle? state = null;
    [Authored] string stateAscending = "ascending", stateDescending = "descending";

    [Inject]
    void Listen(Signal<SongCollectionFilterChangedSignal> filterChanged)
    {
        button.AddListener(TurnRound);
        // TurnRound doesn't redraw the toggle itself, but relies on this signal, which also covers
        // filter changes made elsewhere.
        filterChanged.Add(_ => UpdateState(), this);
        if (state) state.Setup();
        UpdateState();
    }

    void TurnRound()
    {
        // Picks the opposite of the current order before the controller is called. The tracked
        // name is thus the new order: an ascending list reports "descending".
        var (sort, name) = filterModel.IsAscending
            ? (SongCollectionSortType.ScoreDescending, "descending") : (SongCollectionSortType.ScoreAscending, "ascending");
        filterController.SetActiveSort(sort);
        analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, "song_collection_sort_score_" + name));
    }

    void UpdateState()
    {
        if (state)
        {
            state[stateAscending] = filterModel.IsAscending;
            state[stateDescending] = !filterModel.IsAscending;
        }
    }
}

/// <summary>
/// Null means that no search is active, so the list leaves all songs to the other filters. An empty
/// list means that nothing was found, and hides them.
/// </summary>
public readonly record struct SongCollection_SearchEvent(List<BeatmapTemplate>? beatmapsToShow);
