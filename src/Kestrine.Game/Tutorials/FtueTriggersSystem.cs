namespace Kestrine.Game.Tutorials;

/// <summary>Finds the tutorials that wait for what has just happened, and lets them act.</summary>
public sealed class FtueTriggersSystem
{
    readonly Requirements requirements;
    readonly ActionsSystem actions;
    readonly UserFtueFlags userFtueFlags;
    readonly KestrineAppAnalytics analytics;
    /// <summary>Of one kind of event, those with the highest priority first.</summary>
    readonly ILookup<(FtueTriggerEventType, string), FtueTriggerTemplate> templatesByTriggerType;

    public FtueTriggersSystem(
        GameConfig gameConfig, Requirements requirements, ActionsSystem actions, UserFtueFlags userFtueFlags,
        KestrineAppAnalytics analytics, Signal<FtueTriggerEvent> triggerSignal)
    {
        (this.requirements, this.actions, this.userFtueFlags, this.analytics) = (requirements, actions, userFtueFlags, analytics);
        templatesByTriggerType = gameConfig.FtueTriggers.Where(template => gameConfig.FtueConfig.MatchesAbGroup(template.abGroups))
            .OrderByDescending(static template => template.priority)
            .SelectMany(static template => template.triggers.Select(static group => (group.trigger, group.triggerable_id))
                .Prepend((template.trigger, template.triggerable_id))
                .Select(moment => (Moment: (moment.trigger, moment.triggerable_id ?? ""), Template: template)))
            .Where(static known => known.Moment.trigger != FtueTriggerEventType.NA)
            .ToLookup(static known => known.Moment, static known => known.Template);
        triggerSignal.Add(OnTrigger);
    }

    /// <summary>No tutorials in the game that chart authors start.</summary>
    public bool Enabled { get; set; } = !AppProfile.ShowsDebugSongList;

    void OnTrigger(FtueTriggerEvent evt)
    {
        var waiting = templatesByTriggerType[KeyOf(evt)];
        if (!Enabled || !waiting.Any()) return;
        List<ActionList> lists = [];
        bool found = false, cancelNormalFlow = false;
        foreach (var template in waiting)
        {
            if (!Matches(template)) continue;
            Logger.InfoCh("Ftue", found ? "Also queuing trigger: " : "Triggering: ", template.idLabel);
            found = true;
            if (template.actions.Length > 0 || template.sendAnalyticsEvent) lists.Add(new(template.actions, GetAnalyticsEvent(template)));
            cancelNormalFlow |= template.cancelNormalFlow;
            if (!template.continueTriggeringOthers) break;
        }

        ActionRequest request = new(lists);
        if (evt.ResultOutput is { } result)
        {
            (result.Found, result.ShouldCancelNormalFlow, result.ActionRan, result.ActionComplete) =
                (found, cancelNormalFlow, found ? request : null, !found);
            request.OnComplete = () => result.ActionComplete = true;
        }
        if (found) actions.Run(request);
    }

    bool Matches(FtueTriggerTemplate template) =>
        (template.ignoreSkipFTUE || !userFtueFlags.IsSkipTutorialFlagSet()) && requirements.IsRequirementsMet(template.requirement);

    static (FtueTriggerEventType, string) KeyOf(FtueTriggerEvent evt) => (evt.EventType, evt.TriggerId ?? "");

    public bool HasTrigger(FtueTriggerEvent evt) => HasTriggerWithActionOfType<BaseActionTemplate>(evt);

    /// <summary>Whether one would do such a thing now.</summary>
    public bool HasTriggerWithActionOfType<T>(FtueTriggerEvent evt) where T : BaseActionTemplate =>
        Enabled && templatesByTriggerType[KeyOf(evt)].Any(template => Matches(template) && template.actions.OfType<T>().Any());

    public bool HasAnyPopupsOrDialogEvents(FtueTriggerEventType type, string? triggerId = null) =>
        HasTriggerWithActionOfType<ShowTutorialPopupAction>(new(type, triggerId))
            || HasTriggerWithActionOfType<ShowDialogAction>(new(type, triggerId));

    AnalyticsEventDynamicTO? GetAnalyticsEvent(FtueTriggerTemplate template)
    {
        if (!template.sendAnalyticsEvent) return null;
        var evt = analytics.GetEvent("tutorial.progress").Add("tutorial_phase_id", (long)template.id)
            .Add("tutorial_phase_name", template.idLabel);
        return template.flow == null ? evt : evt.Add("tutorial_flow", template.flow.analyticsFlowName);
    }
}
