using System.Collections;
using Kestrine.Game.News;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.News;

/// <summary>
/// The social tab: what friends did, the list of friends, and all stories, the most important one large and on top. Without a server there
/// are only the stories.
/// </summary>
public sealed class SocialScreen : UIAnimationScreen, IBackButtonHandler
{
    public enum TabState { None, Social, Friends, News }

    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly NewsDialogs newsDialogs = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject(Optional = true)] readonly Signal<TrackAppViewSessionEvent>? trackAppView = null;

    [Authored] ScrollView scrollRect = null!;
    [Authored] SceneObject stories = null!;
    [Authored] Template firstPrefab = null!, elementPrefab = null!;

    [Authored] UIToggle? socialHubToggle = null, friendsToggle = null, newsToggle = null;
    [Authored] ToggleGroup tabs = null!;
    [Authored] SceneObject? socialHubPage = null, friendsPage = null, newsPage = null, title = null;

    /// <summary>Shown while the first stories are loading.</summary>
    [Authored] SceneObject[] loadingDisplay = [];
    /// <summary>Shown if there are no stories: the tab stays available for friends.</summary>
    [Authored] SceneObject[] noNewsDisplay = [];

    /// <summary>Covers the tab while it is still locked.</summary>
    [Authored] FtueTabsBlurBackground? ftueTabBlur = null;

    readonly List<LiveOpsNewsFeedElement> cards = [];
    TabState activeTabState;
    Routine? refresh;

    public override string AnalayticsTrackingName => "SocialScreen";

    [Inject]
    void Listen(Signal<NewsContentChanged> newsChanged)
    {
        newsChanged.Add(_ =>
        {
            if (State is ScreenState.Active or ScreenState.TransitioningIn) RefreshStories();
        }, this);
        // If the friend list is disabled, the stories are the only page, so no tabs are needed.
        tabs.Object.Active = featureFlags.FriendListEnabled;
        GameObjectUtils.SetActiveIfExists(title, !featureFlags.FriendListEnabled);
        SetupTab(socialHubToggle, TabState.Social);
        SetupTab(friendsToggle, TabState.Friends);
        SetupTab(newsToggle, TabState.News);
        SelectState(GetFirstPage(featureFlags));
    }

    public static TabState GetFirstPage(FeatureFlags featureFlags) => featureFlags.FriendListEnabled ? TabState.Social : TabState.News;

    void SetupTab(UIToggle? toggle, TabState tab)
    {
        if (!toggle) return;
        // A tab can be a plain toggle, or a button like those of the menu bar, which also sets up its title and look.
        if (toggle.Get<MenuTabButton>() is { } button && button) button.Setup(OnSelected, isOn: false);
        else toggle.AddToggleChangedEvent(change =>
        {
            if (change.NowOn) OnSelected();
        });
        toggle.SetGroup(tabs);

        void OnSelected()
        {
            if (tab != activeTabState) SelectState(tab);
        }
    }

    /// <summary>Shows a page. It stays selected until another is chosen, also while the screen is closed.</summary>
    public void SelectState(TabState tab)
    {
        activeTabState = tab;
        if (socialHubToggle) socialHubToggle.IsOn = tab == TabState.Social;
        if (friendsToggle) friendsToggle.IsOn = tab == TabState.Friends;
        if (newsToggle) newsToggle.IsOn = tab == TabState.News;
        GameObjectUtils.SetActiveIfExists(socialHubPage, tab == TabState.Social);
        GameObjectUtils.SetActiveIfExists(friendsPage, tab == TabState.Friends);
        GameObjectUtils.SetActiveIfExists(newsPage, tab == TabState.News);
        if (State == ScreenState.Active && tab != TabState.None)
            trackAppView?.Dispatch(new(tab switch
            {
                TabState.Social => "SocialHub",
                TabState.Friends => "SocialFriends",
                _ => "SocialNews",
            }));
    }

    protected override IEnumerator TransitionIn()
    {
        RefreshStories();
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenEnter();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenLeft();
    }

    /// <summary>Shows the stories anew. If an earlier call is still loading them, it is stopped first.</summary>
    void RefreshStories()
    {
        refresh?.Stop();
        refresh = StartRoutine(ShowStories());
    }

    /// <summary>Shows a card for each story. Some stories have a card template of their own, which is loaded first.</summary>
    IEnumerator ShowStories()
    {
        Show(loadingDisplay, cards.Count == 0);
        Show(noNewsDisplay, false);
        Dictionary<VantorAsset, SceneObject?> ownCards = [];
        // Copied first, since the stories may change while a card loads.
        var assets = newsController.ActiveNewsFeedStories.Select(static story => story.FeedPrefab).OfType<VantorAsset>().ToHashSet();
        foreach (var asset in assets)
            yield return vantorFactory.LoadAsyncCoroutine<Template>(
                asset, template => ownCards[asset] = template ? template.Original : null);

        foreach (var card in cards) card.Object.Destroy();
        cards.Clear();
        var prefab = firstPrefab;
        foreach (var story in newsController.ActiveNewsFeedStories)
        {
            var own = story.FeedPrefab is { } asset ? ownCards.GetValueOrDefault(asset) : null;
            var card = vantorFactory.InstantiateFromPrefab<LiveOpsNewsFeedElement>(own ? own : prefab.Original, stories)!;
            card.Setup(story, element => newsDialogs.Open(element.Story, element.RefreshIsNew));
            cards.Add(card);
            prefab = elementPrefab;
        }
        Show(loadingDisplay, false);
        Show(noNewsDisplay, newsController.ActiveNewsFeedStories.Count == 0);
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    static void Show(SceneObject[] parts, bool show)
    {
        foreach (var part in parts) part.Active = show;
    }

    public bool OnBackButton()
    {
        mainMenuController.GoBack();
        return false;
    }
}
