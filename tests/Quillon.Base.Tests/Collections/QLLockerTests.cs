namespace Quillon.Base.Tests.Collections;

public sealed class QLLockerTests
{
    [Fact]
    public void Is_held_while_anybody_keeps_a_token()
    {
        List<string> heard = [];
        QLLocker locker = new(() => heard.Add("started"), () => heard.Add("free"))
        {
            Retained = count => heard.Add("+" + count),
            Released = count => heard.Add("-" + count),
        };
        QLLocker.LockToken first = locker.Retain(), second = locker.Retain();
        first.Release();
        first.Release();
        locker.Release(first);
        Assert.False(locker.Unlocked);
        second.Release();
        Assert.Equal(["started", "+1", "+2", "-1", "-0", "free"], heard);
        Assert.True(second.IsReleased && locker.Unlocked);
    }

    [Fact]
    public void Tokens_may_be_released_while_walking_backwards()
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
    public void Pools_keep_exact_types_up_to_a_maximum()
    {
        InstancePools pools = new() { MaxInstances = 2 };
        List<int>[] lists = [[1], [2], [3]];
        foreach (var list in lists)
            pools.Return(list);
        Assert.All(lists, Assert.Empty);
        Assert.Same(lists[1], pools.GetOrCreate<List<int>>());
        Assert.Same(lists[0], pools.GetOrCreate<List<int>>());
        Assert.NotSame(lists[2], pools.GetOrCreate<List<int>>());
    }
}
