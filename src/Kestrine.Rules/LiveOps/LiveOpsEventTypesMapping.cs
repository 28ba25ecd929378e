namespace Kestrine.Rules.LiveOps;

/// <summary>The kinds of events that there are.</summary>
public sealed class LiveOpsEventTypesMapping(IMorvicDiContainer container)
{
    /// <summary>One kind of event: its classes, and when its events may run.</summary>
    public interface ITypeMap
    {
        Type TemplateType { get; }
        Type GameType { get; }
        Type HandlerType { get; }
        bool FeatureFlagEnabled { get; }
        /// <summary>Whether the record belongs to this kind of event. A record written by a later version may belong to none.</summary>
        bool IsDataTO(BaseLiveOpsEventTO record);
        BaseLiveOpsEventTO CreateBlankDataTO(BaseLiveOpsEventTemplate template);
        bool RequiresSeasonActive(BaseLiveOpsEventTemplate template);
        /// <summary>
        /// Finds the event's start and end, in UTC or in the player's local time like <paramref name="utcOrLocalTimeNow"/>.
        /// </summary>
        /// <returns>Whether the event may run for this player at all.</returns>
        bool TryGetUtcStartEndTime(BaseLiveOpsEventTemplate template, DateTime utcOrLocalTimeNow, out DateTime start, out DateTime end);
        /// <summary>The event isn't started any more if less time than this is left.</summary>
        TimeSpan GetMinTimeRequiredToStartEvent(BaseLiveOpsEventTemplate template);
    }

    public abstract class TypeMap<TEventTemplate, TEventData, TEvent, THandle> : ITypeMap
        where TEventTemplate : BaseLiveOpsEventTemplate where TEventData : BaseLiveOpsEventTO
        where TEvent : BaseLiveOpsEvent<TEventTemplate, TEventData>
        where THandle : BaseLiveOpsEventTypeHandler<TEventTemplate, TEventData, TEvent>
    {
        [Inject] protected readonly FeatureFlags featureFlags = null!;
        [Inject] protected readonly Requirements requirements = null!;

        public Type TemplateType => typeof(TEventTemplate);
        public Type GameType => typeof(TEvent);
        public Type HandlerType => typeof(THandle);
        public virtual bool FeatureFlagEnabled => true;
        public bool IsDataTO(BaseLiveOpsEventTO record) => record is TEventData;

        public abstract BaseLiveOpsEventTO CreateBlankDataTO(BaseLiveOpsEventTemplate template);
        public abstract bool RequiresSeasonActive(BaseLiveOpsEventTemplate template);
        public abstract TimeSpan GetMinTimeRequiredToStartEvent(BaseLiveOpsEventTemplate template);
        /// <summary>Whether the conditions of the event, and of its kind, are met.</summary>
        protected abstract bool IsRequirementsMet(TEventTemplate template);

        public virtual bool TryGetUtcStartEndTime(BaseLiveOpsEventTemplate template, DateTime utcOrLocalTimeNow, out DateTime start,
            out DateTime end)
        {
            start = template.startTime;
            end = template.endTime;
            return FeatureFlagEnabled && IsRequirementsMet((TEventTemplate)template);
        }
    }

    Dictionary<Type, ITypeMap>? typesMap;

    public IReadOnlyDictionary<Type, ITypeMap> TypesMap => typesMap ??= new ITypeMap[]
    {
        container.CreateInstance<LiveOpsSongShuffleEvent.TypeMap>(),
        container.CreateInstance<LiveOpsLeaderboardEvent.TypeMap>(),
        container.CreateInstance<LiveOpsTotaliserEvent.TypeMap>(),
    }.ToDictionary(map => map.TemplateType);

    public ITypeMap? GetFromTemplate(BaseLiveOpsEventTemplate? template) =>
        template == null ? null : TypesMap.GetValueOrDefault(template.GetType());
}
