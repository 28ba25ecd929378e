using System.Collections;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Events;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;
using Kestrine.Screens.Totaliser;
using static Kestrine.Screens.Customisations.CustomisationsScreen;

namespace Kestrine.Screens.News;

/// <summary>The state of a present in a story. "Invalid" if the present isn't available.</summary>
public sealed class NewsfeedDeeplinkButtonUIState : TypedFlowMultiToggle<NewsfeedDeeplinkButtonUIState.State>
{
    public enum State { Invalid, AlreadyClaimed, Claimable }
}

/// <summary>Opens what the story is about, in the game or on the web, or claims the present that the story promises.</summary>
public sealed class LiveopsNewsFeedSectionElement_ActionButton : LiveopsNewsFeedSectionElement
{
    const double SecondsBeforeDialog = 0.2;

    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly StarMilestonesScreenController starMilestonesScreenController = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly DeeplinkRewardSystem deeplinkRewardSystem = null!;
    [Inject] readonly ITamberURLHandler tamberURLHandler = null!;
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly EventBus eventBus = null!;

    [Authored] UIButtonText? button = null;
    /// <summary>Buttons that claim a present. A template can have a separate one for each of the present's states.</summary>
    [Authored] UIButtonText[] claimButtons = [];
    [Authored] NewsfeedDeeplinkButtonUIState? state = null;

    Action? pressed;

    UIButtonText[] Buttons => button ? [button, .. claimButtons] : claimButtons;

    [Inject]
    void Listen() => Buttons.TryAddListener(() => pressed?.Invoke());

    public static NewsfeedActionButtonAction? GetButtonAction(string? action) =>
        Enum.TryParse<NewsfeedActionButtonAction>(action, out var known) && Enum.IsDefined(known) ? known : null;

    public static bool IsValidAction(string? action) => GetButtonAction(action) != null;

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close)
    {
        switch (content)
        {
            case URLButtonStoryContent link when TamberURLHandler.IsActionUrl(link.url):
                SetupForAction(link.buttonText, TamberURLHandler.GetActionId(link.url), close);
                break;
            case URLButtonStoryContent link:
                SetupForLink(link);
                break;
            case ActionButtonNewsFeedStoryContent own:
                SetupForAction(own.buttonText, own.action, close);
                break;
        }
    }

    void SetupForAction(string text, string name, Action close)
    {
        var action = GetButtonAction(name) ?? NewsfeedActionButtonAction.GotoHome;
        if (string.IsNullOrEmpty(text)) text = "newsfeed-actionbutton-" + $"{action}".ToLowerInvariant().Replace('_', '-');
        SetText(text);
        pressed = () =>
        {
            using var locked = eventBus.LockInteraction($"NewsFeedAction_{action}");
            close();
            coroutineRunner.StartCoroutine(Go(action));
        };
    }

    void SetText(string text)
    {
        foreach (var one in Buttons)
            if (one.Label is { } label && label) label.SetStoryText(text);
    }

    void SetupForLink(URLButtonStoryContent link)
    {
        SetText(link.buttonText);
        var isPresent = RewardLinks.IsDeeplinkUrl(link.url);
        if (isPresent) SetDeeplinkButtonState(FindState(RewardLinks.GetRewardId(link.url)));
        pressed = () =>
        {
            tamberURLHandler.HandleURL(link.url);
            // A present can be claimed only once.
            if (isPresent) SetDeeplinkButtonState(NewsfeedDeeplinkButtonUIState.State.AlreadyClaimed);
        };
    }

    NewsfeedDeeplinkButtonUIState.State FindState(string? rewardId)
    {
        if (rewardId == null) return NewsfeedDeeplinkButtonUIState.State.Invalid;
        var claim = deeplinkRewardSystem.GetClaimLinkResultFromRewardId(rewardId);
        if (claim.CanClaimLink()) return NewsfeedDeeplinkButtonUIState.State.Claimable;
        return claim.claimState is DeeplinkClaimState.AlreadyInPendingRewards or DeeplinkClaimState.AlreadyCollectedRewards
            ? NewsfeedDeeplinkButtonUIState.State.AlreadyClaimed : NewsfeedDeeplinkButtonUIState.State.Invalid;
    }

    public void SetDeeplinkButtonState(NewsfeedDeeplinkButtonUIState.State now)
    {
        foreach (var one in Buttons) one.Interactable = now == NewsfeedDeeplinkButtonUIState.State.Claimable;
        if (now == NewsfeedDeeplinkButtonUIState.State.AlreadyClaimed) SetText("newsfeed-taken");
        if (state) state.Choose(now, NewsfeedDeeplinkButtonUIState.State.Invalid, NewsfeedDeeplinkButtonUIState.State.Claimable);
    }

    IEnumerator Go(NewsfeedActionButtonAction action)
    {
        var tab = action switch
        {
            NewsfeedActionButtonAction.GotoShop => MainMenuModel.Tab.Shop,
            >= NewsfeedActionButtonAction.GotoCustomisation and <= NewsfeedActionButtonAction.GotoCustomisation_CallingCards =>
                MainMenuModel.Tab.Customisations,
            >= NewsfeedActionButtonAction.GotoEvents and <= NewsfeedActionButtonAction.GotoEvents_Leaderboard => MainMenuModel.Tab.Events,
            >= NewsfeedActionButtonAction.GotoSocial and <= NewsfeedActionButtonAction.GotoSocial_Newsfeed => MainMenuModel.Tab.Social,
            _ => MainMenuModel.Tab.Main,
        };

        var game = FindEvent(action);
        if (game != null) liveOpsEventsFrontEnd.EventToShow = game;
        // The tab may have disappeared since the story was written, if its event has ended.
        yield return mainMenuController.StartFlow(mainMenuController.Has(tab) ? tab : MainMenuModel.Tab.Main, triggersNothing: true);

        // The tab is seen for a moment before a dialog covers it. With input unlocked, home would show its popups in that moment.
        if (game is LiveOpsTotaliserEvent || action is NewsfeedActionButtonAction.GotoProfile_Journey
            or NewsfeedActionButtonAction.GotoProfile_Stats or NewsfeedActionButtonAction.GotoSeason)
            using (eventBus.LockInteraction("NewsFeedAction_BeforeDialog")) yield return new WaitSeconds(SecondsBeforeDialog);

        if (game is LiveOpsTotaliserEvent totaliser) totaliserFrontEnd.ShowMainDialog(totaliser, MainMenuState.Events);
        if (GetPage(action) is { } page)
            screenManager.RequestScreen<CustomisationsScreen>(screen =>
            {
                if (screen) screen.GotoTab(page);
            });
        // If the friend list is disabled, the social tab has no pages to choose from.
        if (GetSocialPage(action) is { } social && featureFlags.FriendListEnabled) socialScreenController.Open(social);
        if (action == NewsfeedActionButtonAction.GotoProfile_Journey) starMilestonesScreenController.Show();
        if (action == NewsfeedActionButtonAction.GotoProfile_Stats)
            screenManager.RequestDialog<ProfileScreen>(static profile => profile.GotoTab(ProfileScreen.ProfileScreenTab.Stats));
        if (action == NewsfeedActionButtonAction.GotoSeason && !seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired()
            && userSeasons.ActiveSeason != null)
            screenManager.RequestDialog<SeasonDialog>();
    }

    /// <summary>Returns the last active event of the action's kind, or null.</summary>
    IBaseLiveOpsEvent? FindEvent(NewsfeedActionButtonAction action) => action switch
    {
        NewsfeedActionButtonAction.GotoEvents_Totaliser => userLiveOpsEvents.ActiveEvents.OfType<LiveOpsTotaliserEvent>().LastOrDefault(),
        NewsfeedActionButtonAction.GotoEvents_Leaderboard =>
            userLiveOpsEvents.ActiveEvents.OfType<LiveOpsLeaderboardEvent>().LastOrDefault(),
        _ => null,
    };

    static SocialScreen.TabState? GetSocialPage(NewsfeedActionButtonAction action) => action switch
    {
        NewsfeedActionButtonAction.GotoSocial_Activity => SocialScreen.TabState.Social,
        NewsfeedActionButtonAction.GotoSocial_Friends => SocialScreen.TabState.Friends,
        NewsfeedActionButtonAction.GotoSocial_Newsfeed => SocialScreen.TabState.News,
        _ => null,
    };

    static CustomisationsScreenTab? GetPage(NewsfeedActionButtonAction action) => action switch
    {
        NewsfeedActionButtonAction.GotoCustomisation_Skins => CustomisationsScreenTab.Skins,
        NewsfeedActionButtonAction.GotoCustomisation_Emoji => CustomisationsScreenTab.Emotes,
        NewsfeedActionButtonAction.GotoCustomisation_Avatar => CustomisationsScreenTab.Avatars,
        NewsfeedActionButtonAction.GotoCustomisation_CallingCards => CustomisationsScreenTab.Banners,
        _ => null,
    };
}
