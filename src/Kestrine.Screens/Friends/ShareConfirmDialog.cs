using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Friends;

/// <summary>A score as the player's friends will see it, before it is sent to them.</summary>
public sealed class ShareConfirmDialog : UIDialog
{
    const double SecondsBeforeSent = 0.2;

    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;

    /// <summary>What friends will see in their feed.</summary>
    [Authored] SocialFeedElement_FriendShare? shareSocialElement = null;
    [Authored] ProfileElement? profileElement = null;
    /// <summary>Hidden for players without a name.</summary>
    [Authored] SceneObject? playerName = null;
    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] TamberText? scoreLabel = null;
    [Authored] GradeElement? gradeElement = null;
    [Authored] StarElements? stars = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton selectButton = null!;
    /// <summary>Hides the parts of the dialog that aren't sent to friends, just before <see cref="shareSentAnimation"/>.</summary>
    [Authored] FlowMotion? actualAnimateOut = null;
    [Authored] FlowMotion shareSentAnimation = null!;

    Action? onShareSelected;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        selectButton.AddListener(() => StartRoutine(Share()));
    }

    public void Setup(BeatmapTemplate beatmap, BeatmapScore score, Action? onShareSelected)
    {
        this.onShareSelected = onShareSelected;
        var player = socialPlayers.User;
        if (shareSocialElement)
            shareSocialElement.SetupVisuals(player, beatmap, score, isNew: false, canLike: false, morvicTime.ExecutionTimestamp);
        var grade = gradingSystem.CalculateGradeFromScore(score, beatmap);
        if (profileElement) profileElement.Setup(player);
        GameObjectUtils.SetActiveIfExists(playerName, player.Name != "");
        if (songInfoElement) songInfoElement.Setup(beatmap);
        if (scoreLabel) scoreLabel.SetLoc(score.absoluteScore);
        if (gradeElement) gradeElement.Setup(grade, isPerfectScore: score.normalizedScore >= 1);
        GameObjectUtils.SetActiveIfExists(gradeElement, grade != null);
        if (stars) stars.Setup(grade);
    }

    IEnumerator Share()
    {
        using var inputLock = eventBus.LockInteraction("ShareDialog");
        onShareSelected?.Invoke();
        if (actualAnimateOut)
        {
            actualAnimateOut.PlayFromStart();
            yield return new WaitSeconds(SecondsBeforeSent);
        }
        yield return shareSentAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        // The dialog may be shown again for another score, which hasn't been sent yet.
        shareSentAnimation.RestoreToOriginalState();
        if (actualAnimateOut) actualAnimateOut.RestoreToOriginalState();
    }
}
