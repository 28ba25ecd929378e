using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.Tutorials;

/// <summary>Finds the tutorials that wait for an event, and runs their actions.</summary>
public sealed class FtueTriggersSystem
{
    readonly Requirements requirements;
    readonly ActionsSystem actions;
    readonly UserFtueFlags userFtueFlags;
    readonly KestrineAppAnalytics analytics;
    /// <summary>The triggers for each event, those with the highest priority first.</summary>
    readonly Dictionary<(FtueTriggerEventType, string), List<FtueTriggerTemplate>> templatesByTriggerType = [];

    public FtueTriggersSystem(
        GameConfig gameConfig, Requirements requirements, ActionsSystem actions, UserFtueFlags userFtueFlags,
        KestrineAppAnalytics analytics, Signal<FtueTriggerEvent> triggerSignal)
    {
        this.requirements = requirements;
        this.actions = actions;
        this.userFtueFlags = userFtueFlags;
        this.analytics = analytics;
        foreach (var template in gameConfig.FtueTriggers.Where(template => gameConfig.FtueConfig.MatchesAbGroup(template.abGroups))
            .OrderByDescending(static template => template.priority)) RegisterTrigger(template);
        triggerSignal.Add(OnTrigger);
    }

    /// <summary>Adds a trigger. It comes after those that are already registered, whatever its priority.</summary>
    public void RegisterTrigger(FtueTriggerTemplate template)
    {
        Register(template.trigger, template.triggerable_id);
        foreach (var group in template.triggers) Register(group.trigger, group.triggerable_id);

        void Register(FtueTriggerEventType type, string? triggerId)
        {
            if (type == FtueTriggerEventType.NA) return;
            var key = KeyOf(new(type, triggerId));
            if (!templatesByTriggerType.TryGetValue(key, out var known)) templatesByTriggerType[key] = known = [];
            known.Add(template);
        }
    }

    /// <summary>Returns all triggers for an event, whether or not their requirements are met.</summary>
    public IReadOnlyList<FtueTriggerTemplate>? TryGetAssociatedTemplates(FtueTriggerEvent evt) =>
        templatesByTriggerType.GetValueOrDefault(KeyOf(evt));

    /// <summary>Whether events trigger tutorials. The default is false if the game starts with the developers' song list.</summary>
    public bool Enabled { get; set; } = !AppProfile.ShowsDebugSongList;

    void OnTrigger(FtueTriggerEvent evt)
    {
        List<ActionList> lists = [];
        bool found = false, cancelNormalFlow = false;
        foreach (var template in Enabled && TryGetAssociatedTemplates(evt) is { } waiting ? waiting : [])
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
            result.Found = found;
            result.ShouldCancelNormalFlow = cancelNormalFlow;
            result.ActionRan = found ? request : null;
            result.ActionComplete = !found;
            request.OnComplete = () => result.ActionComplete = true;
        }
        if (found) actions.Run(request);
    }

    bool Matches(FtueTriggerTemplate template) =>
        (template.ignoreSkipFTUE || !userFtueFlags.IsSkipTutorialFlagSet()) && requirements.IsRequirementsMet(template.requirement);

    static (FtueTriggerEventType, string) KeyOf(FtueTriggerEvent evt) => (evt.EventType, evt.TriggerId ?? "");

    public bool HasTrigger(FtueTriggerEvent evt) => HasTriggerWithActionOfType<BaseActionTemplate>(evt);

    /// <summary>Whether the event would now trigger an action of this type.</summary>
    public bool HasTriggerWithActionOfType<T>(FtueTriggerEvent evt) where T : BaseActionTemplate =>
        Enabled && TryGetAssociatedTemplates(evt) is { } waiting
            && waiting.Any(template => Matches(template) && template.actions.OfType<T>().Any());

    public bool HasAnyPopupsOrDialogEvents(FtueTriggerEventType type, string? triggerId = null) =>
        HasTriggerWithActionOfType<ShowTutorialPopupAction>(new(type, triggerId))
            || HasTriggerWithActionOfType<ShowDialogAction>(new(type, triggerId));

    /// <summary>Creates the analytics event for a player's progress. Null if this trigger isn't reported.</summary>
    public AnalyticsEventDynamicTO? GetAnalyticsEvent(FtueTriggerTemplate? template)
    {
        if (template is not { sendAnalyticsEvent: true }) return null;
        var evt = analytics.GetEvent(TutorialProgressEvent).Add(TutorialPhaseId, (long)template.id)
            .Add(TutorialPhaseName, template.idLabel);
        return template.flow == null ? evt : evt.Add(TutorialFlow, template.flow.analyticsFlowName);
    }
}
