/*
 * Keeps a number per counter in the profile, with counters matched by id. A counter without an
 * entry reads as 0, and ModifyCounter creates the entry when it is first needed.
 */
namespace Kestrine.Rules.Player;

/// <summary>Counts how often a new player has seen things that are only shown a few times.</summary>
public sealed class UserFtueCounters(MyProfileTO profileTO)
{
    public FtueCountersTO Data { get; } = profileTO.ftueCounters ??= new(profileTO.Root);
    public List<FtueCounterTO> Counters => Data.Counters;

    public FtueCounterTO? GetCounter(FtueCounter? counter) =>
        counter == null ? null : Counters.Find(known => known.Counter_id == counter.id);

    public int GetCount(FtueCounter? counter) => GetCounter(counter)?.Value ?? 0;

    /// <summary>
    /// From no entry, a delta of 1 stores 1, and another delta of 2 makes it 3.
    /// </summary>
    public void ModifyCounter(FtueCounter counter, int delta)
    {
        if (GetCounter(counter) is { } known) known.Value += delta;
        else Counters.Add(new(Data.Root) { Counter = counter, Value = delta });
    }

    public void ClearCounter(FtueCounter counter) => Counters.RemoveAll(known => known.Counter_id == counter.id);
}
