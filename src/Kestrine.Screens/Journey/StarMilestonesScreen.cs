using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Screens.Rewards;
using Vantor.Animation;

namespace Kestrine.Screens.Journey;

/// <summary>
/// The star road. It opens at the player's position. If their stars have unlocked new venues, the road is first lit as far as the last of
/// them, and this venue opens.
/// </summary>
public sealed class StarMilestonesScreen : UIElement
{
    const float SecondsPerPlace = 0.35f, LongestWay = 3;
    /// <summary>Seconds to wait before the road scrolls for a new player, and before a new venue's page opens.</summary>
    const float FirstLookRest = 0.5f, NewVenueRest = 1;
    const string AnimateInLock = "StarMilestoneScreen:AnimateIn";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly StarMilestonesScreenController controller = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly CampaignFeaturesClientSystem campaignFeatures = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Signal<EnableTabsEvent> enableTabs = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;

    [Authored] StarMilestonesScreenListElement milestoneScreenListElement = null!;
    [Authored] TamberText? starCountLabel = null;
    [Authored] FlowMotion animateIn = null!;
    /// <summary>Buttons on the road that close the whole profile.</summary>
    [Authored] UIButton[] closeButtons = [];
    /// <summary>For new players, the road scrolls from the venue with this number to the player's position.</summary>
    [Authored] int ftueScrollFromVenueNum = 4;
    [Authored] float ftueScrollDuration = 2;
    /// <summary>Whether the road closes after a claim, so that the reward can be shown.</summary>
    [Authored] bool hideScreenAfterClaim = true;
    /// <summary>Graphics that take the colour of the nearest venue.</summary>
    [Authored] Graphic[] sky = [];
    /// <summary>Explains a reward that the player can't claim now.</summary>
    [Authored] RewardDetailsPopup? rewardDetailsPopup = null;

    Color[] venueColours = [];
    List<VenueUnlockedTransactionStep> newVenues = [];
    int placeOfFirstLook = -1;
    Routine? newStars;
    bool isCovered;

    /// <summary>Whether the road's entrance is still running, or a dialog covers the road.</summary>
    public bool IsBusy => AnimatingIn || isCovered;
    /// <summary>Whether the road's entrance is still running. It includes new venues that open.</summary>
    public bool AnimatingIn { get; private set; }
    /// <summary>Whether the road scrolls by itself.</summary>
    public bool IsLerping { get; private set; }

    [Inject]
    void Listen(Signal<TransactionStepSeenEvent<CurrencyTransactionStep>> currencySeen, Signal<StarMilestoneClaimedEvent> claimed)
    {
        closeButtons.TryAddListener(OnCloseButtonSelected);
        claimed.Add(_ => ShowProgress(), this);
        milestoneScreenListElement.SigItemFilled += element =>
        {
            element.ClearListeners();
            element.Selected += Select;
            element.RewardSelected += ClaimReward;
        };
        currencySeen.Add(seen =>
        {
            if (Object.ActiveInHierarchy && !IsBusy && starMilestonesSystem.IsCurrencyForMilestones(seen.Step.Currency)) ShowNewStars();
        }, this);
    }

    public void OnCloseButtonSelected()
    {
        if (!AnimatingIn) controller.Hide();
    }

    /// <summary>Lights the road further for stars that have arrived since it was last lit.</summary>
    void ShowNewStars()
    {
        UIUtils.TrySetLoc(starCountLabel, model.SeenStars);
        // Several currencies may arrive together. Each restarts the motion, so only the last one runs to its end.
        newStars?.Stop();
        newStars = StartRoutine(GoTo(model.GetProgressFor(model.SeenStars)));
    }

    /// <summary>Prepares the road, and shows the part at which <see cref="AnimateIn"/> begins.</summary>
    public void Setup()
    {
        venueColours = [.. model.EntryData.Select(
            entry => GradientStringExtensions.GetColorFromHexString(entry.Venue?.visualsColour ?? "")) ];

        var unseen = userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().ToLookup(step => model.FindVenue(step.Venue) >= 0);
        // Venues that are no longer on the road can't be shown.
        foreach (var gone in unseen[false]) MarkSeen(gone);
        newVenues = [.. unseen[true].OrderBy(step => model.FindVenue(step.Venue))];

        model.ShownProgress = newVenues.Count == 0
            ? model.GetProgressFor(model.SeenStars) : Math.Max(
                0,
                model.EntryData.FindLastIndex(Math.Max(0, model.FindVenue(newVenues[0].Venue) - 1), static entry => entry.Venue != null));
        UIUtils.TrySetLoc(starCountLabel, model.SeenStars);
        milestoneScreenListElement.Setup(model.EntryData);
        milestoneScreenListElement.GetFlowList().GoToListItem((int)Math.Max(0, model.ShownProgress));

        placeOfFirstLook = newVenues.Count == 0 && requirements.IsRequirementsMet(gameConfig.FtueConfig.starRoadScrollDownAnimationReq)
            ? FindFirstLook() : -1;
        var focus = newVenues.Count > 0 ? -1 : FindFocus();
        milestoneScreenListElement.MoveTo(placeOfFirstLook >= 0 ? placeOfFirstLook
            : focus >= 0 ? focus
            : milestoneScreenListElement.GetRest(model.ShownProgress));

        AnimatingIn = true;
        isCovered = false;
        animateIn.PlayFromStart();
    }

    /// <summary>
    /// Returns the index of the requested place. If none was requested, returns that of the first box that can be claimed, or -1 if there
    /// is no such box.
    /// </summary>
    int FindFocus()
    {
        if (model.MilestoneToFocusOn is { } asked) return model.FindGroup(asked);
        if (starMilestonesSystem.GetFirstClaimableMilestone(model.SeenStars, gachaBoxesOnly: true) is not { } waiting) return -1;
        return model.EntryData.FindIndex(entry => entry.MilestoneGroup.Milestones.Contains(waiting));
    }

    public IEnumerator AnimateIn()
    {
        using (eventBus.LockInteraction(AnimateInLock))
            while (animateIn.IsPlaying && Object.ActiveInHierarchy) yield return null;
        if (newVenues.Count > 0) yield return OpenNewVenues();
        else if (placeOfFirstLook >= 0) yield return LookDownTheRoad(placeOfFirstLook);
        AnimatingIn = false;
        ShowNewStars();
    }

    /// <summary>
    /// Scrolls down the road, which shows new players what is ahead of them. Does nothing if the road has too few venues or isn't visible.
    /// </summary>
    public void StartFtueScrollInAnimation()
    {
        if (Object.ActiveInHierarchy && FindFirstLook() is >= 0 and var from) StartRoutine(LookDownTheRoad(from));
    }

    int FindFirstLook() =>
        model.EntryData.Where(static entry => entry.Venue != null).ElementAtOrDefault(ftueScrollFromVenueNum - 1)?.Index ?? -1;

    /// <summary>Scrolls down the road, to show new players what is ahead of them.</summary>
    IEnumerator LookDownTheRoad(int from)
    {
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, "star-road"));
        using var inputLock = eventBus.LockInteraction("StarMilestonesScreenFtueScroll");
        yield return Scroll(from, from, FirstLookRest, Ease.Linear);
        yield return Scroll(
            from, milestoneScreenListElement.GetRest(Math.Max(0, model.ShownProgress)), ftueScrollDuration, Ease.InOutQuad);
    }

    /// <param name="start">Null for the last venue that the player has moved into.</param>
    public IEnumerator LerpToMilestone(StarMilestoneGroup group, float duration, Ease ease, StarMilestoneGroup? start = null) =>
        Scroll(start == null ? model.GetMilestoneGroupIndexOfFurthestUnlockedVenue() : model.FindGroup(start),
            model.FindGroup(group), duration, ease);

    public IEnumerator LerpToMilestoneWithProgressToNext(
        StarMilestoneGroup start, StarMilestoneGroup from, StarMilestoneGroup to, float part, float duration) =>
        Scroll(model.FindGroup(start), FindPlaceBetween(from, to, part), duration, Ease.Linear);

    float FindPlaceBetween(StarMilestoneGroup from, StarMilestoneGroup to, float part) =>
        float.Lerp(model.FindGroup(from), model.FindGroup(to), Math.Clamp(part, 0, 1));

    /// <summary>Scrolls the road, without changing how much of it is lit.</summary>
    IEnumerator Scroll(float from, float to, float duration, Ease ease)
    {
        IsLerping = true;
        try
        {
            for (var passed = 0f; passed < duration; passed += Time.Delta)
            {
                milestoneScreenListElement.MoveTo(float.Lerp(from, to, ease.Evaluate(passed / duration)));
                yield return null;
            }
            milestoneScreenListElement.MoveTo(to);
        }
        finally { IsLerping = false; }
    }

    IEnumerator OpenNewVenues()
    {
        // Of several new venues, only the last one is opened. The others are just marked as seen, and their coins are added.
        foreach (var passed in newVenues[..^1])
        {
            MarkSeen(passed);
            yield return controller.ClaimCurrencies(passed.Venue, isShown: false);
        }
        enableTabs.Dispatch(new(false));
        try
        {
            yield return OpenVenue(newVenues[^1]);
            yield return GoTo(model.GetProgressFor(model.SeenStars));
        }
        finally { enableTabs.Dispatch(new(true)); }
        ftueTriggers.Dispatch(new(gameConfig.FtueTriggerablesConfig.starRoadVenueUnlocked, FtueTriggerEventType.OnTriggerableEntered));
    }

    public void AnimateOut() => milestoneScreenListElement.Clear();

    public void SetFocusMilestone(StarMilestoneGroup? group) => model.MilestoneToFocusOn = group;

    public void MoveToMilestone(StarMilestoneGroup group) => MoveToMilestoneWithProgressToNext(group, group, 0);

    public void MoveToMilestoneWithProgressToNext(StarMilestoneGroup from, StarMilestoneGroup to, float part) =>
        milestoneScreenListElement.MoveTo(FindPlaceBetween(from, to, part));

    IEnumerator OpenVenue(VenueUnlockedTransactionStep step)
    {
        var venue = step.Venue!;
        yield return GoTo(model.FindVenue(venue));
        foreach (var element in milestoneScreenListElement.ActiveElements)
            if (element.Config?.Venue == venue) element.PlayReached();
        using (eventBus.LockInteraction(AnimateInLock)) yield return new WaitSeconds(NewVenueRest);
        yield return controller.ShowVenueInfo(venue, isNew: true);
        yield return controller.ClaimCurrencies(venue, isShown: true);
        MarkSeen(step);
        ShowProgress();
    }

    void MarkSeen(VenueUnlockedTransactionStep step)
    {
        if (step.Venue is { } venue && starMilestonesSystem.GetStarMilestoneTemplateForVenue(venue) is { } milestone)
            foreach (var feature in campaignFeatures.GetCampaignFeaturesForMilestone(milestone))
                if (feature.Template.ftueFlagToEnableWhenSeen is { } flag)
                    morvicClient.Execute(new SetFtueFlag_MorvicAudit(flag.Root) { Flag = flag, Value = true });
        rewardHelper.SendTransactionStepSeenAudit(step);
    }

    IEnumerator GoTo(float goal)
    {
        var start = model.ShownProgress;
        if (goal <= start) yield break;

        using var inputLock = eventBus.LockInteraction("StarMilestonesScreen.GoTo");
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.JourneyFillStart));
        var duration = Math.Min((goal - start) * SecondsPerPlace + 0.3f, LongestWay);
        var from = milestoneScreenListElement.GetRest(start);
        var to = milestoneScreenListElement.GetRest(goal);

        IsLerping = true;
        try
        {
            for (var passed = 0f; model.ShownProgress < goal; passed += Time.Delta)
            {
                yield return null;
                var part = Math.Min(1, passed / duration);
                part *= part * (3 - 2 * part);
                model.ShownProgress = part < 1 ? float.Lerp(start, goal, part) : goal;
                milestoneScreenListElement.MoveTo(float.Lerp(from, to, part));
                ShowProgress();
            }
        }
        finally
        {
            IsLerping = false;
            eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.JourneyFillEnd));
        }
    }

    void ShowProgress()
    {
        foreach (var element in milestoneScreenListElement.ActiveElements) element.ShowProgress();
    }

    void Select(StarMilestonesScreenElement element)
    {
        if (element.Config?.Venue is { } venue) StartRoutine(WaitBelow(controller.ShowVenueInfo(venue, isNew: false)));
        else ClaimReward(element);
    }

    void ClaimReward(StarMilestonesScreenElement element)
    {
        if (element.Milestone is not { } milestone) return;
        if (element.Config!.Index > model.ShownProgress)
        {
            if (!controller.TryExplainDeluxeBox(milestone)) Explain(milestone, element.RewardRect);
            return;
        }
        // At a venue, claims only the chosen reward, since the others are given when the venue opens. Elsewhere, claims all rewards at the
        // place.
        StartRoutine(Claim(element.Config.MilestoneGroup, element.Config.Venue != null ? milestone : null, element.RewardRect));
    }

    void Explain(StarMilestoneTemplate milestone, UIRect? over)
    {
        var reward = model.GetShownReward(milestone);
        if (over && rewardDetailsPopup && rewardDetailsPopup.CanShowReward(reward))
            rewardDetailsPopup.Setup(reward, milestone.reward, over);
    }

    /// <summary>
    /// Claims all rewards at a place, or only the given one. If the wishlist has too few songs for a box, first asks the player to add
    /// some. If they don't, the box can be claimed later.
    /// </summary>
    IEnumerator Claim(StarMilestoneGroup group, StarMilestoneTemplate? only, UIRect? source)
    {
        if (group.Milestones.Find(controller.WaitsForWishes) is { } waiting) yield return WaitBelow(controller.AskForWishes(waiting));
        controller.HandleMilestoneSelected(group, only, source, hideScreenAfterClaim, () =>
        {
            // Updates the other boxes, too: the reward may have contained the last song that one of them could give.
            if (this) ShowProgress();
        });
    }

    IEnumerator WaitBelow(IEnumerator dialog)
    {
        isCovered = true;
        yield return dialog;
        isCovered = false;
        ShowNewStars();
    }

    protected override void OnLateUpdate()
    {
        if (venueColours.Length == 0 || milestoneScreenListElement.Configs.Count == 0) return;
        var middle = milestoneScreenListElement.FindMiddle();
        var entries = model.EntryData;
        var below = Math.Max(0, entries.FindLastIndex((int)middle, static entry => entry.Venue != null));
        var above = entries.FindIndex(below + 1, static entry => entry.Venue != null);
        var colour = above < 0
            ? venueColours[below] : Color.Lerp(venueColours[below], venueColours[above], (middle - below) / (above - below));
        foreach (var graphic in sky) graphic.Color = colour with { A = graphic.Color.A };
    }
}
