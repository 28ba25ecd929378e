using System.Collections;
using Kestrine.Game.Tutorials;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Tutorials;

/// <summary>What a number of stars has opened. The show is all there is: it ends by itself, or sooner by a tap.</summary>
public sealed class MedalCountAchievedScreen : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerSignal = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;

    [Authored] TamberText currentMedalCountText = null!;
    [Authored] FlowChain sequenceChain = null!;
    /// <summary>What the player has reached, and then each thing that it opens.</summary>
    [Authored] GroupChainStep features = null!;
    [Authored] BaseChainStep introWithoutMedalsStep = null!, recordBoxStep = null!, socialStep = null!, leaderboardsStep = null!, collectionsStep = null!, shopStep = null!, medalChaseStep = null!;

    public void Setup(ShowFeatureUnlockedDialogAction unlocked)
    {
        currentMedalCountText.SetLoc(gradingSystem.CalculateTotalStarsFromSongs());
        features.Steps.Clear();
        features.Steps.Add(introWithoutMedalsStep);
        Add(unlocked.unlockedRecordBox, recordBoxStep);
        Add(unlocked.unlockedSocial, socialStep);
        Add(unlocked.unlockedLeaderboards, leaderboardsStep);
        Add(unlocked.unlockedCollection, collectionsStep);
        Add(unlocked.unlockedShop, shopStep);
        Add(unlocked.unlockedMedalChase, medalChaseStep);
        sequenceChain.Reset();
    }

    void Add(bool isUnlocked, BaseChainStep step)
    {
        step.Object.Active = isUnlocked;
        if (isUnlocked) features.Steps.Add(step);
    }

    protected override IEnumerator TransitionIn()
    {
        triggerSignal.Dispatch(new(FtueTriggerEventType.OnBeforeMedalMilestoneShown));
        return sequenceChain.PlayCoroutine();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        Close();
    }

    protected override IEnumerator TransitionOut()
    {
        ftueStateInvalidated.Dispatch(default);
        return base.TransitionOut();
    }
}
