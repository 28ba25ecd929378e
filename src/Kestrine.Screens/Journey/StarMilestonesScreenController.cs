using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using static Kestrine.Rules.Boxes.UserStarMilestones;

namespace Kestrine.Screens.Journey;

/// <summary>Opens the star road, which is a page of the player's profile, and claims the rewards along the road.</summary>
public sealed class StarMilestonesScreenController
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly Signal<StarMilestoneClaimedEvent> milestoneClaimed = null!;

    ProfileScreen? OpenProfile => uiContainer.GetScreen<ProfileScreen>() is { } profile && profile && !profile.CanEnter() ? profile : null;

    /// <summary>Opens the star road. Does nothing while the profile is already open.</summary>
    public void Show(StarMilestoneGroup? optionalMilestoneToFocusOn = null, Action? onClose = null)
    {
        if (!OpenProfile) coroutineRunner.StartCoroutine(ShowCoroutine(optionalMilestoneToFocusOn, onClose));
    }

    /// <summary>Closes the road when something else follows: the music goes on, and the close callback isn't called.</summary>
    public void HideAndKeepCurrentSong()
    {
        if (OpenProfile is { } profile) profile.CloseWithSongOption(playHomescreenSong: false, callOnClose: false);
    }

    /// <summary>Opens the star road. Ends when the player has left the profile.</summary>
    public IEnumerator ShowCoroutine(StarMilestoneGroup? optionalMilestoneToFocusOn = null, Action? onClose = null)
    {
        model.MilestoneToFocusOn = optionalMilestoneToFocusOn;
        yield return screenManager.ShowDialog<ProfileScreen>(profile =>
        {
            profile.GotoTab(ProfileScreen.ProfileScreenTab.Journey);
            profile.SetOnCloseCallback(onClose);
        });
        model.MilestoneToFocusOn = null;
    }

    public void Hide()
    {
        if (uiContainer.GetScreen<ProfileScreen>() is { } profile) profile.TryClose();
    }

    /// <summary>
    /// Whether the milestone's box gives songs from the wishlist, and the player has to add more songs to the wishlist first.
    /// </summary>
    public bool WaitsForWishes(StarMilestoneTemplate milestone) =>
        milestone.reward is GachaBoxRewardTemplate { GachaBox: var box } && genericRewardProcess.LacksLikesFor(box)
            && userStarMilestones.GetMilestoneStatus(milestone) == MilestoneState.Claimable
            && starMilestonesSystem.HasRewardToGive(milestone);

    public IEnumerator AskForWishes(StarMilestoneTemplate milestone) =>
        genericRewardProcess.EnsureEnoughSongsLikedForWishlistBox((milestone.reward as GachaBoxRewardTemplate)?.GachaBox);

    /// <summary>
    /// Claims a milestone's box, but no other reward. If the wishlist has too few songs for the box, first asks the player to add some. The
    /// box's content is shown later, like all rewards that the player hasn't seen yet.
    /// </summary>
    public IEnumerator ClaimMilestoneCoroutine(StarMilestoneTemplate milestone)
    {
        if (milestone.reward is not GachaBoxRewardTemplate { GachaBox: not null }) yield break;
        if (WaitsForWishes(milestone)) yield return AskForWishes(milestone);
        if (WaitsForWishes(milestone)) yield break;
        var replacement = starMilestoneGachaBoxes.FindReplacement(milestone);
        // A replacement that is a box needs no dialog: its opening is shown anyway, and the road has announced it.
        if (Give(milestone) != null && replacement is not (null or GachaBoxRewardTemplate))
            yield return screenManager.ShowDialog<ReplacementRewardDialog>(dialog => dialog.Setup(milestone.reward!, replacement));
    }

    /// <summary>
    /// Claims all rewards at a place, or only the given one. A box isn't claimed if the wishlist has too few songs for it.
    /// </summary>
    public bool HandleMilestoneSelected(
        StarMilestoneGroup group, StarMilestoneTemplate? specificMilestone, UIRect? source, bool hideScreen, Action? onComplete = null)
    {
        var wanted = specificMilestone == null ? group.Milestones : [specificMilestone];
        return ClaimMilestones(wanted.Where(milestone => !WaitsForWishes(milestone)), source, onComplete, hideScreen);
    }

    /// <param name="source">Where currencies fly from.</param>
    /// <param name="hideScreen">Whether the road closes, so that the reward can be shown.</param>
    /// <returns>False when there is nothing to claim; then no reward is shown.</returns>
    public bool ClaimMilestones(IEnumerable<StarMilestoneTemplate> milestones, UIRect? source, Action? onComplete, bool hideScreen = false)
    {
        List<Transaction> claimed = [.. milestones.Select(Claim).OfType<Transaction>()];
        if (claimed.Count == 0) return false;
        // If a box opens next, the home screen's song isn't restarted, since the box has music of its own.
        var hasBox = claimed.Exists(static transaction => transaction.FindUnseenStepsOfType<GachaBoxTransactionStep>().Any());
        if (hideScreen && hasBox) HideAndKeepCurrentSong();
        else if (hideScreen) Hide();
        coroutineRunner.StartCoroutine(genericRewardProcess.ShowRewardsProcess(
            new() { Transactions = claimed, CurrencySourceTransform = source, OnComplete = onComplete }));
        return true;
    }

    Transaction? Claim(StarMilestoneTemplate milestone)
    {
        if (userStarMilestones.GetMilestoneStatus(milestone) != MilestoneState.Claimable) return null;
        if (!starMilestonesSystem.HasRewardToGive(milestone))
        {
            if (!TryExplainDeluxeBox(milestone)) screenManager.ShowWarning(TamberLang.GetTranslator("starroad-gachabox-nomoresongs"));
            return null;
        }
        return Give(milestone);
    }

    /// <summary>If the reward is a deluxe box, explains that its songs have to be earned first.</summary>
    public bool TryExplainDeluxeBox(StarMilestoneTemplate milestone)
    {
        if (milestone.reward is not GachaBoxRewardTemplate { GachaBox: { } box } || !box.TestIsDeluxeBox()) return false;
        screenManager.RequestDialog<HowToGetDeluxeBeatmapsDialog>(dialog => dialog.Setup(onContinue: Hide));
        return true;
    }

    /// <summary>Claims a milestone's reward and notifies listeners, such as the home screen. Null if the rules refuse.</summary>
    public Transaction? Give(StarMilestoneTemplate milestone)
    {
        var replacement = starMilestoneGachaBoxes.FindReplacement(milestone);
        if (morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone }).Value is not { } transaction) return null;
        if (replacement is GachaBoxRewardTemplate) model.RememberWithoutSongs(milestone);
        milestoneClaimed.Dispatch(new(milestone));
        return transaction;
    }

    /// <summary>Claims the coins that come with a venue.</summary>
    /// <param name="isShown">
    /// Whether the coins fly to the counter. If not, they are just added, as for a venue that the player only passes.
    /// </param>
    public IEnumerator ClaimCurrencies(VenueTemplate? venue, bool isShown)
    {
        foreach (var milestone in starMilestonesSystem.FindStarMilestoneGroupForVenue(venue)?.Milestones ?? [])
        {
            if (milestone.reward is not CurrencyRewardTemplate { Currency: { } currency }
                || userStarMilestones.GetMilestoneStatus(milestone) != MilestoneState.Claimable
                || Give(milestone) is not { } transaction) continue;
            if (isShown) yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = transaction });
            else
            {
                rewardHelper.SendAllTransactionStepsSeenAudit(transaction);
                if (uiContainer.GetScreen<CurrencyHUD>() is { } hud && hud) hud.UpdateCurrencyToLastSeenValue(currency);
            }
        }
    }

    public IEnumerator ShowVenueInfo(VenueTemplate venue, bool isNew) =>
        screenManager.ShowDialog<StarMilestoneVenueInfoDialog>(dialog => dialog.Setup(venue, isNew));
}
