using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Results;

/// <summary>
/// Compares the player's score with the score of a friend who has challenged them. If the player has won, they can tell the friend.
/// </summary>
public sealed class FriendBragResultsScreen : UIAnimationScreen, IBackButtonHandler
{
    const string CanRetryState = "CanRetry", CanContinueState = "CanContinue", CanSkipState = "CanSkip", CanBragState = "CanBrag";

    [Inject] readonly Signal<NudgeFriendEvent> nudgeFriendDispatcher = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject(Optional = true)] readonly RhythmGameAsset? play = null;
    [Inject(Optional = true)] readonly RhythmGameHUD? playHud = null;

    [Authored] FriendBragElement_Slimline themElement = null!, youElement = null!;
    [Authored] FlowMultiToggle state = null!;
    [Authored] UIButton retryButton = null!, bragButton = null!;
    [Authored] UIButton[] continueButtons = [];
    [Authored] FlowChain AnimateInChainStep = null!;
    [Authored] ProxyChainStep victoryAnimationProxy = null!;
    [Authored] MotionChainStep victoryAnimationStep = null!;
    [Authored] InterpolateNumberCustomAction animateScoreUpAction = null!;

    FriendBragTO brag = null!;
    BeatmapScore score = null!;
    Action? onRetrySelected, onContinueSelected;

    SocialPlayer Friend => socialPlayers.GetOrCreatePlayer(brag.braggerPlayerId);

    protected override void OnCreated()
    {
        retryButton.AddListener(() => Leave(onRetrySelected));
        continueButtons.TryAddListener(Continue);
        bragButton.AddListener(ChooseEmote);
    }

    /// <summary>The actions are called after this screen has closed.</summary>
    public void Setup(FriendBragTO brag, BeatmapScore score, Action onRetrySelected, Action onContinueSelected)
    {
        this.brag = brag;
        this.score = score;
        this.onRetrySelected = onRetrySelected;
        this.onContinueSelected = onContinueSelected;
        var isBeaten = score.absoluteScore > (brag.scoreToBeat?.absoluteScore ?? 0);
        themElement.Setup(Friend, brag.scoreToBeat, brag.emote);
        youElement.Setup(socialPlayers.User, score, null);
        state.Setup();
        state[CanRetryState] = !isBeaten && !hardGates.IsUserHardGated();
        state[CanContinueState] = !isBeaten;
        state[CanSkipState] = isBeaten;
        state[CanBragState] = isBeaten;
        victoryAnimationProxy.ProxyStep = isBeaten ? victoryAnimationStep : null;
        animateScoreUpAction.Setup(0, score.absoluteScore);
    }

    protected override IEnumerator TransitionIn() => AnimateInChainStep.PlayCoroutine();

    void ChooseEmote() => screenManager!.RequestDialog<EmojiSelectorDialog>(dialog => dialog.Setup(Friend.Name, emote =>
    {
        nudgeFriendDispatcher.Dispatch(new(Friend, brag.beatmap!, score, emote));
        morvicClient.Execute(new FriendBragSent_MorvicAudit(brag.Root) { targetPlayerId = Friend.Clide, beatmap = brag.beatmap });
        Continue();
    }));

    void Continue() => Leave(onContinueSelected);

    void Leave(Action? next)
    {
        if (!CanClose()) return;
        SongResultsScreen.HideSong(play, playHud);
        Close(next);
    }

    public bool OnBackButton()
    {
        Continue();
        return true;
    }
}
