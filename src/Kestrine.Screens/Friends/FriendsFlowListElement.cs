/*
 * Builds the rows of the friends page, either from the player's connections or from the latest
 * search results. Signals and finished loads mostly just set needRefreshing, and OnUpdate then
 * calls SetupList, so several changes within a frame cost one rebuild. SetupList fills tempList
 * through AddFound or AddConnected, chooses which displays are visible and hands the rows to the
 * base class. GetItemPrefab later reads the same tempList by index to choose each row's prefab, so
 * the list has to stay as it was when it was handed over.
 */
using Kestrine.Game.Social;
using Kestrine.Online.SignIn;

namespace Kestrine.Screens.Friends;

/// <summary>Lists the friend requests, and then the friends. While the player searches, lists the players that were found.</summary>
public sealed class FriendsFlowListElement : TamberListFiller<BaseSocialFriendElement, PlayerElementConfig>
{
    [Inject] readonly Signal<LoadAllSocialFriendsEvent> loadAllFriends = null!;
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly UserSocialFeedData socialFeed = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject(Optional = true)] readonly QuillSocialHYID? hyid = null;
    [Inject] readonly Signal<FacebookLoginChangedEvent> facebookChanged = null!;
    [Inject] readonly Signal<PlayerSearchResultsClearEvent> clearSearch = null!;
    [Inject] readonly Signal<SearchPlayersByNameResultsEvent> searchResult = null!;
    [Inject] readonly Signal<SocialConnectionListChanged> socialConnectionsChanged = null!;
    [Inject] readonly Signal<InvalidProfileFoundEvent> invalidProfileFound = null!;

    [Authored] SocialFriendDividerElement headerPrefab = null!;
    [Authored] BaseSocialFriendElement socialLoginButtons = null!;
    [Authored] SocialFriendDividerElement? expandPrefab = null;
    [Authored] SceneObject[] loadingDisplay = [], noFriendsDisplay = [], noResultsDisplay = [];
    [Authored] SceneObject[] disabledDisplay = [], featureEnabledDisplay = [];

    /// <summary>
    /// Both the buffer that SetupList fills and the lookup table of GetItemPrefab. Changing it
    /// without calling Setup again would give rows the wrong prefabs.
    /// </summary>
    readonly List<PlayerElementConfig> tempList = [];
    List<SocialPlayer> searchResults = [];
    /// <summary>
    /// knowsFriends is the value of HasLoadedFriendsOnce at the last rebuild. isStarted stays false
    /// while the friend list is disabled, which keeps OnEnabled and OnUpdate from loading or
    /// building anything.
    /// </summary>
    bool searching, isError, needRefreshing, expandMultiRequests, isStarted, isLoading, knowsFriends;

    /// <summary>
    /// The header and login rows serve as templates for GetItemPrefab, so they are hidden here
    /// themselves.
    /// </summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        socialLoginButtons.Object.Active = false;
        headerPrefab.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(expandPrefab, false);
        Show(noFriendsDisplay, false);
        Show(noResultsDisplay, false);
    }

    protected override void OnStarted()
    {
        var isOn = featureFlags.FriendListEnabled;
        Show(disabledDisplay, !isOn);
        Show(featureEnabledDisplay, isOn);
        Show(loadingDisplay, isOn);
        if (!isOn) return;

        isStarted = true;
        searchResult.Add(OnSearchResults, this);
        // The search field dispatches this whenever it is found empty, even if nothing was
        // searched. The check on searching avoids a needless rebuild then.
        clearSearch.Add(_ =>
        {
            if (!searching) return;
            searching = false;
            searchResults = [];
            needRefreshing = true;
        }, this);
        facebookChanged.Add(_ => needRefreshing = true, this);
        socialConnectionsChanged.Add(_ => needRefreshing = true, this);
        invalidProfileFound.Add(_ => needRefreshing = true, this);

        LoadFriends();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Tries again if the friends couldn't be loaded before.
        if (isStarted && !players.HasLoadedFriendsOnce) LoadFriends();
    }

    void LoadFriends()
    {
        // OnStarted and OnEnabled can both ask for a load, so a second request is dropped while
        // one is pending. Only the callback below resets isLoading, so no further load can begin
        // until it has run.
        if (isLoading) return;
        isLoading = true;
        // Requests a rebuild at once, so that the loading display can appear before the answer
        // arrives. The callback requests another, which can replace it with rows or with the
        // display for no friends.
        needRefreshing = true;
        loadAllFriends.Dispatch(new(OnlyIfRequired: true, JustRetrieveClides: true, () =>
        {
            isLoading = false;
            needRefreshing = true;
        }));
    }

    static void Show(SceneObject[] parts, bool isShown)
    {
        foreach (var part in parts) part.Active = isShown;
    }

    protected override void OnUpdate()
    {
        // The friends may still finish loading after LoadFriends has received its answer.
        if (isStarted && (needRefreshing || knowsFriends != players.HasLoadedFriendsOnce)) SetupList();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
        // The rows have just been cleared, so the first update after the page is shown again has
        // to rebuild them.
        needRefreshing = true;
    }

    void OnSearchResults(SearchPlayersByNameResultsEvent found)
    {
        // Results for an empty term end the search, and the list goes back to the player's
        // connections.
        searching = found.searchTerm.Length > 0;
        searchResults = found.results;
        isError = found.error;
        // If the page was left meanwhile, the list has to wait: building it marks friend requests as seen.
        if (IsActiveAndEnabled) SetupList();
        else needRefreshing = true;
    }

    public void SetupList()
    {
        needRefreshing = false;
        // Has to be stored on each rebuild. Otherwise OnUpdate would keep seeing a difference and
        // rebuild the list every frame.
        knowsFriends = players.HasLoadedFriendsOnce;
        tempList.Clear();
        if (searching) AddFound();
        else AddConnected();
        // Taken before the login row is added, so that row doesn't count as content and appears
        // only below existing connections, not in a search.
        var isEmpty = tempList.Count == 0;
        Show(loadingDisplay, !searching && isEmpty && isLoading);
        Show(noResultsDisplay, searching && isEmpty);
        Show(noFriendsDisplay, !searching && isEmpty && !isLoading);
        if (!searching && !isEmpty && (hyid is not null || featureFlags.FacebookEnabled)) tempList.Add(new() { SocialLoginButtons = true });
        Setup(tempList);
        SetDirty();
        socialFeed.MarkSeenNewFriendRequestsIfRequired();
    }

    static PlayerElementConfig Header(string textId) => new() { DividerTextLoc = () => TamberLang.GetTranslator(textId) };

    /// <summary>
    /// On an error only the heading is added, even if some players were returned. The player's own
    /// profile and invalid ones are left out before counting, so finding only oneself gives the
    /// heading for no results.
    /// </summary>
    void AddFound()
    {
        var found = searchResults.FindAll(player => player != players.User && !player.IsInvalid);
        tempList.Add(Header(isError ? "social-search-tab-error"
            : found.Count > 0 ? "social-search-tab"
            : "social-search-tab-no-results"));
        if (!isError) tempList.AddRange(found.Select(static player => new PlayerElementConfig { Profile = player }));
    }

    void AddConnected()
    {
        List<SocialPlayer> connected = [];
        players.GetAllAnyConnectionPlayers(connected);
        // Received requests come first, then sent ones, then everybody else. OrderBy is stable, so
        // players of equal rank keep the order in which they were delivered. The count below
        // relies on requests standing in front of friends.
        tempList.AddRange(connected.Where(player => player != players.User && !player.IsInvalid)
            .OrderBy(static player => player.ConnectionType switch
            {
                SocialPlayerConnection.TheyRequested => 1,
                SocialPlayerConnection.UserRequested => 2,
                _ => 3,
            }).Select(static player => new PlayerElementConfig { Profile = player }));

        var requests = tempList.TakeWhile(static row => row.Profile!.ConnectionType != SocialPlayerConnection.Linked).Count();
        // With only requests or only friends there is nothing to separate, so no heading is added
        // and requests aren't folded.
        if (requests == 0 || requests == tempList.Count) return;

        if (requests > 1 && !expandMultiRequests)
        {
            // Only the first request is shown. The others are replaced by a row with their number, which expands them.
            var folded = requests - 1;
            // For 3 requests and 5 friends, folded is 2: rows 1 and 2 are removed and the
            // expanding row takes index 1. The friends' heading then goes to index 2, giving 8
            // rows. Once expanded, the 3 requests stay and the heading goes to index 3. Nothing
            // sets expandMultiRequests back to false, so later rebuilds stay expanded.
            tempList.RemoveRange(1, folded);
            tempList.Insert(1, new()
            {
                DividerTextLoc = () => TamberLang.GetTranslator("social-search-tab-num-requests").Bind("num", folded),
                ClickCallback = () => expandMultiRequests = needRefreshing = true,
            });
            requests = 2;
        }

        tempList.Insert(requests, Header("social-search-tab-friends"));
    }

    /// <summary>
    /// The login row has no DividerTextLoc either, so it must be tested before that check, or it
    /// would get the player prefab. An expanding row falls back to the header prefab if no
    /// expandPrefab is set.
    /// </summary>
    protected override BaseSocialFriendElement? GetItemPrefab(int index)
    {
        if (index >= tempList.Count) return prefab;
        var row = tempList[index];
        if (row.SocialLoginButtons) return socialLoginButtons;
        if (row.DividerTextLoc is null) return prefab;
        return row.ClickCallback is null || !expandPrefab ? headerPrefab : expandPrefab;
    }
}
