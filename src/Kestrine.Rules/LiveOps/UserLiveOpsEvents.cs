namespace Kestrine.Rules.LiveOps;

/// <summary>The player's running events. The profile's records are the truth; the views are made from them.</summary>
public sealed class UserLiveOpsEvents(MyProfileTO profileTO) : BaseSubProfile<PlayerLiveOpsEventsTO>(profileTO)
{
    protected override PlayerLiveOpsEventsTO CreateInitialData(TesselRoot root) => new(root);

    // empty yet: the events' owner fills these in
    public IReadOnlyList<IBaseLiveOpsEvent> ActiveEvents => [];
    public IBaseLiveOpsEvent? Find(BaseLiveOpsEventTemplate? template) => null;
    public T? FindTyped<T>(BaseLiveOpsEventTemplate? template) where T : class, IBaseLiveOpsEvent => Find(template) as T;
    public T? FindAnyTyped<T>() where T : class, IBaseLiveOpsEvent => null;
    public void InvalidateCache() { }
    public void PopulateFullBalanceAnalytics(MorvicAnalyticEvent evt) { }
}
