using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Promotions;

/// <summary>Shows the next announcement that is due.</summary>
public sealed class PromoInterstitialController(
    GameConfig gameConfig, FeatureFlags featureFlags, Requirements requirements, PromoInterstitialSystem promoInterstitialSystem,
    IMorvicClient morvicClient, VantorFactory vantorFactory, HomePopups homePopups) : IHomePopup
{
    /// <summary>
    /// The announcements that were shown on this visit to the home screen. They aren't shown again until the next visit, even if they have
    /// no cooldown.
    /// </summary>
    readonly HashSet<PromoInterstitialTemplate> shownOnThisVisit = [];

    readonly List<PromoInterstitialTemplate> debugInterstitialQueue = [];

    [Inject]
    void Listen() => homePopups.Finished += shownOnThisVisit.Clear;

    public HomePopupOrder Order => HomePopupOrder.Interstitial;

    public IEnumerator? TryShow() => ShouldShowInterstitials() && GetNextInterstitialTemplateToShow() is { } next ? Show(next) : null;

    public bool ShouldShowInterstitials() =>
        featureFlags.PromoInterstitialsEnabled
            && requirements.IsRequirementsMet(gameConfig.PromoInterstitialSettings.globalShowRequirement);

    public VantorAsset? GetInterstitialPrefab(PromoInterstitialTemplate template) =>
        template.prefab ?? gameConfig.PromoInterstitialSettings.defaultDialogPrefab;

    public bool IsInterstitialValidForShowing(PromoInterstitialTemplate? template) =>
        template is { enabled: true } && GetInterstitialPrefab(template) != null;

    public List<PromoInterstitialTemplate> PriorityOrderedEnabledInterstitials =>
        [.. gameConfig.PromoInterstitialTemplates.Where(IsInterstitialValidForShowing).OrderBy(static template => template.sortOrder)];

    public PromoInterstitialTemplate? GetNextInterstitialTemplateToShow() =>
        !promoInterstitialSystem.HasEnoughTimePassedSinceTheLastInterstitial() ? null : PriorityOrderedEnabledInterstitials.Find(
            template => !shownOnThisVisit.Contains(template) && promoInterstitialSystem.ShouldShowPromoInterstitial(template));

    public void SetPromoInterstitialHasBeenShown(PromoInterstitialTemplate template) =>
        morvicClient.Execute(new SetPromoInterstitialSeen_MorvicAudit(template.Root) { PromoInterstitial = template });

    IEnumerator Show(PromoInterstitialTemplate template)
    {
        // The announcement is marked as seen before it opens. So it also counts as seen if the player closes it at once, and isn't tried
        // again and again if it can't be shown.
        shownOnThisVisit.Add(template);
        SetPromoInterstitialHasBeenShown(template);
        IEnumerator? way = null;
        yield return vantorFactory.ShowUIDialog<PromoInterstitialDialog>(
            GetInterstitialPrefab(template), dialog => dialog.Setup(template, leads =>
            {
                way = leads;
                if (dialog.BreaksPopupsFlow) homePopups.PostponeRest();
            }));
        if (way != null) yield return way;
    }

    // For developers: a queue of announcements that they want to look at. It doesn't affect what players are shown.

    public IReadOnlyList<PromoInterstitialTemplate> DebugInterstitialQueue => debugInterstitialQueue;

    public void AddDebugInterstitialToShow(PromoInterstitialTemplate? template)
    {
        RemoveDebugInterstitialToShow(template);
        if (template != null) debugInterstitialQueue.Add(template);
    }

    public void RemoveDebugInterstitialToShow(PromoInterstitialTemplate? template) =>
        debugInterstitialQueue.RemoveAll(queued => queued.id == template?.id);

    public void ClearDebugInterstitials() => debugInterstitialQueue.Clear();
}
