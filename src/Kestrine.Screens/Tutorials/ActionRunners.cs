/*
 * Carries out tutorial actions, with one runner for each type of action. RunAction either does its
 * work at once and returns null, as for starting a song, or returns an enumerator that lasts over
 * several frames. The popup and shop runners lock interaction while they wait for their screen, so
 * each path out of them has to release that lock.
 */
using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Tutorials;

sealed class GoToRhythmGameActionRunner(
    PlaySetups playSetups, FrontendStateData frontendState, AppMusicSelector appMusicSelector, UserLocalisedCampaigns localisedCampaigns,
    Signal<GotoRhythmGame_Event> gotoRhythmGame)
    : BaseActionRunner<GoToRhythmGameAction>
{
    public override void PrepareFor(ActionRequest request) => request.Output_ShouldCancelNormalFlow = true;

    protected override IEnumerator? RunAction(GoToRhythmGameAction action, ActionRequest request)
    {
        // The action's own song wins over the selected one. With neither, nothing is started.
        if ((action.song ?? frontendState.SelectedBeatmap) is not { } beatmap) return null;
        if (beatmap.Song is { } song) appMusicSelector.SetSongFromFtue(song);
        var setup = playSetups.Create(beatmap);
        (setup.HideExitDuringIntro, setup.SongSelectSource) = (true, SongSelectSourceType.SongCollection);
        // The setup has to be complete before the dispatch below, which hands it over.
        if (!localisedCampaigns.HasCurrentCampaign()) setup.BeatmapOverrideTemplate = null;
        gotoRhythmGame.Dispatch(new(setup));
        return null;
    }
}

sealed class ShowTutorialPopupActionRunner(VantorFactory vantorFactory, EventBus eventBus) : BaseActionRunner<ShowTutorialPopupAction>
{
    /// <summary>Ends once the popup has gone, or stands if nobody is to wait for it, or at once when there is none.</summary>
    protected override IEnumerator? RunAction(ShowTutorialPopupAction action, ActionRequest request)
    {
        if (AppProfile.IsMarketingBuild) yield break;
        // isOpen starts as true so that the loop below also waits while the popup is being
        // created. isMade tells that phase apart: continueWithoutWaiting ends the wait only once
        // the popup exists.
        var (isOpen, isMade) = (true, false);
        var locked = eventBus.LockInteraction("ShowDialogActionRunner");
        var factory = DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<VantorFactory>()! : vantorFactory;
        factory.InstantiateUIScreen<BaseTutorialPopupUi>(action.prefab, ScreenLayer.Dialog, popup =>
        {
            // Released before the check for null, so that a popup that couldn't be created doesn't
            // leave the input locked. In that case isOpen becomes false too, which ends the loop.
            locked.Dispose();
            isMade = isOpen = popup;
            if (!popup) return;
            // Covers a popup that is destroyed without being closed. The callback given to Setup
            // covers closing.
            popup.OnScreenDestroy += _ => isOpen = false;
            popup.Setup(action, _ => isOpen = false);
            popup.Enter();
        });
        while (isOpen && !(isMade && action.continueWithoutWaiting)) yield return null;
    }
}

sealed class ScrollToShopItemActionRunner(
    UIContainer uiContainer, ShopSystem shopSystem, EventBus eventBus) : BaseActionRunner<ScrollToShopItemAction>
{
    /// <summary>Seconds. The shop may only be on its way, or the player has left it again.</summary>
    const double Patience = 3;

    protected override IEnumerator? RunAction(ScrollToShopItemAction action, ActionRequest request)
    {
        // Takes the first item whose label contains the text at any position, with case mattering.
        // Only its id is kept, and the shop's item is found by that id later.
        var wanted = shopSystem.GetCurrentShopItems()
            .Find(item => item.GetTemplate()?.idLabel.Contains(action.itemNameBeginsWith, StringComparison.Ordinal) == true)?.UniqueShopId;
        if (wanted == null || uiContainer.GetScreen<ShopScreen>() is not { } shop || !shop) yield break;
        using var locked = eventBus.LockInteraction("ScrollToShopItemActionRunner");
        // Unscaled time keeps the limit at 3 seconds even if the game's time is slowed or paused.
        for (var end = Time.Unscaled + Patience; shop && shop.State != ScreenState.Active && Time.Unscaled < end;) yield return null;
        // The loop also ends on a timeout or when the shop is destroyed, so both conditions are
        // checked again.
        if (shop && shop.State == ScreenState.Active) yield return shop.ScrollToItem(item => item.UniqueShopId == wanted);
    }
}

sealed class ShowFeatureUnlockedDialogActionRunner(ScreenManager screenManager) : BaseActionRunner<ShowFeatureUnlockedDialogAction>
{
    protected override IEnumerator? RunAction(ShowFeatureUnlockedDialogAction action, ActionRequest request) =>
        screenManager.ShowDialog<MedalCountAchievedScreen>(screen => screen.Setup(action));
}
