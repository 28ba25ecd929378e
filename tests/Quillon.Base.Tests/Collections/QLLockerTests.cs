/*
 * Checks that a lock reports its changes in order and that a pool limits what it keeps. The lock
 * calls back when the first token is taken, at each change of the count and when the last token is
 * released. The pool empties returned lists and hands out the latest one first.
 */
namespace Quillon.Base.Tests.Collections;

public sealed class QLLockerTests
{
    [Fact]
    public void A_lock_is_held_until_all_tokens_are_released()
    {
        List<string> heard = [];
        QLLocker locker = new(() => heard.Add("started"), () => heard.Add("free"))
        {
            Retained = count => heard.Add("+" + count),
            Released = count => heard.Add("-" + count),
        };
        QLLocker.LockToken first = locker.Retain(), second = locker.Retain();
        first.Release();
        // A token counts once, however often and by whichever route it's released.
        first.Release();
        locker.Release(first);
        Assert.False(locker.Unlocked);
        second.Release();
        Assert.Equal(["started", "+1", "+2", "-1", "-0", "free"], heard);
        Assert.True(second.IsReleased && locker.Unlocked);
    }

    [Fact]
    public void Tokens_can_be_released_during_a_reverse_enumeration()
    {
        var freed = 0;
        QLLocker locker = new(null, () => freed++);
        for (var i = 0; i < 3; i++)
            locker.Retain();
        locker.ForEachLockTokenReverse(token => token.Release());
        Assert.True(locker.Unlocked);
        Assert.Equal(1, freed);
    }

    [Fact]
    public void A_pool_keeps_a_limited_number_of_objects_of_each_type()
    {
        InstancePools pools = new() { MaxInstances = 2 };
        List<int>[] lists = [[1], [2], [3]];
        foreach (var list in lists)
            pools.Return(list);
        // The third list is emptied too, though the pool is full and doesn't keep it.
        Assert.All(lists, Assert.Empty);
        Assert.Same(lists[1], pools.GetOrCreate<List<int>>());
        Assert.Same(lists[0], pools.GetOrCreate<List<int>>());
        Assert.NotSame(lists[2], pools.GetOrCreate<List<int>>());
    }
}
