/*
 * Shows one player and turns taps on the request buttons into AddFriendEvent and RemoveFriendEvent
 * signals. For all of them but addFriendButton, PlayAndDo keeps the action in callbackOnRemove
 * while an animation plays, and RunPending sends it at the end, or earlier if RemoveListeners is
 * called first. Refresh redraws the whole row when the followed player changes, whereas
 * UpdateState only renews the state and the labels. While an action waits, Refresh leaves the
 * animations alone.
 */
using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Friends;

/// <summary>
/// A player, with buttons for friend requests. A button takes effect after its animation, or immediately if the row is no longer visible.
/// </summary>
public sealed class SocialFriendElement : BaseSocialFriendElement
{
    [Inject] readonly Signal<AddFriendEvent> addFriend = null!;
    [Inject] readonly Signal<RemoveFriendEvent> removeFriend = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly Signal<RequestSocialPlayerLoadEvent> loadSocialPlayer = null!;
    [Inject] readonly UserSocialFeedData feedData = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ProfileStatsDataProvider profiles = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    [Authored] ProfileElement profileElement = null!;
    [Authored] TamberText? friendRequestNameLabel = null, friendRequestSubLabelAndNameId = null;
    /// <summary>
    /// Sets the row's size: 0 for a friend, 1 for a player with an open request, or for one to whom a request can be sent.
    /// </summary>
    [Authored] UIAnimCustomActionComponent? elementSizing = null;
    [Authored] TimeSinceElement? timeSince = null;
    [Authored] SceneObject? fbFriendGO = null, hyidFriendGO = null;
    [Authored] UIButton addFriendButton = null!, cancelFriendRequestButton = null!, acceptFriendRequestButton = null!,
        declineFriendRequestButton = null!, removeFriendRequestButton = null!, viewProfileButton = null!;
    [Authored] FlowMotion? animIsRequest = null, animRequestAccepted = null, animRequestDecline = null, animRequestCancel = null,
        animRequestRemove = null;

    /// <summary>
    /// The action that waits for its animation, or null if none does.
    /// </summary>
    Action? callbackOnRemove;
    /// <summary>
    /// The player whose Changed signal this row listens to. It is kept apart from Config, so that
    /// RemoveListeners unsubscribes from the same player that AddListeners subscribed to, whatever
    /// Config holds by then.
    /// </summary>
    SocialPlayer? followed;

    /// <summary>
    /// Each animation is optional, and OfType drops those that are null.
    /// </summary>
    IEnumerable<FlowMotion> AllAnims =>
        new[] { animIsRequest, animRequestAccepted, animRequestDecline, animRequestCancel, animRequestRemove }.OfType<FlowMotion>();

    protected override void OnStarted()
    {
        // Unlike the other buttons, this one sends the request first and animates afterwards,
        // because the animation shows the state that the request leads to. The row may be gone
        // once the name dialog has closed or the signal has been handled, hence the check before
        // it is touched again.
        On(addFriendButton, player => OnceNamed(() =>
        {
            addFriend.Dispatch(new(player, "search"));
            if (!this) return;
            UpdateState();
            if (animIsRequest) animIsRequest.PlayFromStart();
        }));
        On(cancelFriendRequestButton, player => PlayAndDo(animRequestCancel, () => removeFriend.Dispatch(new(player))));
        // The name comes before the animation, so the row doesn't look accepted while the player
        // can still leave the name dialog. Cancelling and declining need no name.
        On(acceptFriendRequestButton, player => OnceNamed(() => PlayAndDo(animRequestAccepted, () => addFriend.Dispatch(new(player, "")))));
        On(declineFriendRequestButton, player => PlayAndDo(animRequestDecline, () => removeFriend.Dispatch(new(player))));
        On(removeFriendRequestButton, AskToRemove);
        On(viewProfileButton, player => screenManager.ShowProfile(profiles, player, PublicViewProfileScreen.SourceScreen.FriendList));
    }

    /// <summary>Runs the action as soon as the player has a name, since others can't see players without a name.</summary>
    void OnceNamed(Action act)
    {
        // The coroutine runs on coroutineRunner and not on the row, so the wait for the dialog
        // doesn't depend on the row staying active.
        if (basicInfo.Name.Length > 0) act();
        else coroutineRunner.StartCoroutine(AskForName(act));
    }

    /// <summary>
    /// If the dialog closes and there is still no name, the action is dropped and nothing is sent.
    /// </summary>
    IEnumerator AskForName(Action act)
    {
        yield return screenManager.ShowDialog<PlayerNameChangeScreen>();
        if (basicInfo.Name.Length > 0) act();
    }

    /// <summary>
    /// Adds a listener to a button. Taps are ignored while an animation is playing, so that a second tap doesn't send another request.
    /// </summary>
    void On(UIButton button, Action<SocialPlayer> act) => button.AddListener(() =>
    {
        // Config is read at the time of the tap, since the listener is added once but the row can
        // be given another player later.
        if (Config?.Profile is { } player && !AllAnims.Any(static anim => anim.IsPlaying)) act(player);
    });

    void PlayAndDo(FlowMotion? anim, Action act)
    {
        callbackOnRemove = act;
        // A row that isn't visible any more needs no animation.
        if (this && IsActiveAndEnabled && anim) StartRoutine(Play(anim));
        else RunPending();
    }

    IEnumerator Play(FlowMotion anim)
    {
        anim.PlayFromStart();
        while (anim.IsPlaying) yield return null;
        // If RemoveListeners has already sent the action, the field is null and this does nothing.
        RunPending();
        // The row may have lost its player during the animation or through the action itself.
        if (Config is not null) UpdateState();
    }

    void RunPending()
    {
        var act = callbackOnRemove;
        // Emptied before the call, because the action's signal can lead back into Refresh or
        // RemoveListeners. Those then find nothing waiting, and the action can't run twice.
        callbackOnRemove = null;
        act?.Invoke();
    }

    /// <summary>
    /// Only button B carries an action, so the friend stays unless the player confirms. The action
    /// keeps the player it was opened for, and removes that one even if the row has changed; only
    /// the animation is left out then.
    /// </summary>
    void AskToRemove(SocialPlayer player) => popupSignal.Dispatch(new()
    {
        PrefabAsset = gameConfig.UIConfig.Screens.PopupScreen,
        TitleLoc = TamberLang.GetTranslator("dialog-removefriend-title").Bind("friend", player.Name),
        DescriptionLoc = TamberLang.GetTranslator("dialog-removefriend-body").Bind("friend", player.Name),
        ButtonALoc = TamberLang.GetTranslator("dialog-removefriend-no"),
        ButtonBLoc = TamberLang.GetTranslator("dialog-removefriend-yes"),
        ActionB = () =>
        {
            // The row may show somebody else by now.
            if (this && Config?.Profile == player) PlayAndDo(animRequestRemove, () => removeFriend.Dispatch(new(player)));
            else removeFriend.Dispatch(new(player));
        },
    });

    protected override void AddListeners()
    {
        base.AddListeners();
        followed = Config?.Profile;
        followed?.Changed.AddUnique(OnDataChanged);
    }

    protected override void RemoveListeners()
    {
        base.RemoveListeners();
        // A row that is let go may not reach the end of its animation, so the action is sent now:
        // after a tap on decline, scrolling the row away still declines the request.
        RunPending();
        followed?.Changed.Remove(OnDataChanged);
        followed = null;
    }

    void OnDataChanged(SocialPlayer player) => Refresh();

    public override void Clear()
    {
        base.Clear();
        profileElement.Clear();
    }

    public override void Refresh()
    {
        if (Config?.Profile is not { } player) return;
        // Refresh runs again on every change of the player, so a load is requested only if none
        // has finished or is under way.
        if (player is { HasLoaded: false, IsLoading: false }) loadSocialPlayer.Dispatch(new(player));

        viewProfileButton.Interactable = profiles.PlayerViewingEnabled;
        profileElement.Setup(player);
        // A reused row may still show the end of another player's animation. While an action
        // waits, a rewind would break off the animation that is playing for it.
        if (callbackOnRemove is null)
            foreach (var anim in AllAnims) anim.RestoreToOriginalState();
        UpdateState();

        // Shows the row as it looks after the player has sent a request.
        if (animIsRequest && callbackOnRemove is null && IsInRequestState())
        {
            // Jumps straight to the last frame without playing. The animation has to be created
            // before its position can be set.
            if (!animIsRequest.IsCreated) animIsRequest.Create(false);
            animIsRequest.SetPosition(animIsRequest.Duration);
        }

        Resize();
        // The feed's latest entry is its last, so this finds the newest update about this player.
        // Without one, Setup gets null.
        if (timeSince)
            timeSince.Setup(feedData.SocialFeedToDisplay.OfType<UpdateFriendState_NotificationHandle>()
                .LastOrDefault(told => told.Player == player)?.Time);
        GameObjectUtils.SetActiveIfExists(hyidFriendGO, player.AreHarrowbyFriends);
        // Shows one mark at most: someone who is a friend in both ways gets only hyidFriendGO.
        GameObjectUtils.SetActiveIfExists(fbFriendGO, player is { AreFacebookFriends: true, AreHarrowbyFriends: false });
    }

    void Resize()
    {
        if (!elementSizing) return;
        elementSizing.CacheValues();
        elementSizing.PerformAction(IsInRequestState() || IsInState(PlayerElementState.State.CanBeAddedAsFriend) ? 1 : 0);
    }

    protected override void UpdateState()
    {
        base.UpdateState();
        if (Config?.Profile is not { } player) return;
        // A sent request puts its message in the upper label and UniqueName below. A received one
        // puts UniqueName above and its message below. Otherwise Name is above and UniqueName
        // below. If both states held, the sent one would decide both labels.
        var isSent = IsInState(PlayerElementState.State.FriendRequestSent);
        var isReceived = IsInState(PlayerElementState.State.FriendRequestReceived);
        var shownName = isReceived ? player.UniqueName : player.Name;
        if (friendRequestNameLabel)
            friendRequestNameLabel.SetLoc(isSent
                ? TamberLang.GetTranslator("social-screen-you-sent-friend-request") : Name(shownName));
        if (friendRequestSubLabelAndNameId)
            friendRequestSubLabelAndNameId.SetLoc(isReceived && !isSent
                ? TamberLang.GetTranslator("social-screen-friend-request-received") : Name(player.UniqueName));

        static TamberLangTranslator Name(string? name) =>
            TamberLang.GetTranslator("social-screen-player-name-placeholder").Bind("playerName", name ?? "");
    }
}
