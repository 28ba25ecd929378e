using Quillon.UI.Pools;
using Vantor;
using Vantor.Graphics;

namespace Quillon.UI.Tests.Pools;

public sealed class GameObjectPoolTests : EngineTest
{
    readonly GameObjectPool _pool = new();
    readonly SceneObject _template = new("Template");

    [Fact]
    public void The_last_one_released_wakes_first_and_only_once()
    {
        var (first, second) = (_pool.TryGet(_template)!, _pool.TryGet(_template)!);
        var uid = second.Uid;
        first.Release();
        second.Release();
        second.Release();
        Assert.Equal(2, _pool.GetOrCreatePool(_template).AsleepCount);
        Assert.Same(second, _pool.TryGet(_template));
        Assert.True(second.Uid > uid && second.Alive && second.Object.ActiveInHierarchy);
        Assert.Same(first, _pool.TryGet(_template));
    }

    [Fact]
    public void Limits_hold()
    {
        (_pool.DefaultMaxCreateSize, _pool.DefaultMaxPoolSize) = (2, 1);
        var (first, second) = (_pool.TryGet(_template)!, _pool.TryGet(_template)!);
        Assert.Null(_pool.TryGet(_template));
        first.Release();
        second.Release();
        Frames();
        Assert.True(second.IsDestroyed);
        Assert.Equal((1, 1), (_pool.GetOrCreatePool(_template).CreatedCount, _pool.GetOrCreatePool(_template).AsleepCount));
    }

    [Theory]
    [InlineData(PrePoolMode.EnsureCapacity, 3)]
    [InlineData(PrePoolMode.EnsureAvailability, 4)]
    [InlineData(PrePoolMode.IncreaseCapacity, 6)]
    public void Instances_are_made_ahead(PrePoolMode mode, int created)
    {
        _pool.TryGet(_template);
        _pool.PrePool(_template, 2, PrePoolMode.IncreaseCapacity);
        _pool.PrePool(_template, 3, mode);
        Assert.Equal(created, _pool.GetOrCreatePool(_template).CreatedCount);
    }

    [Fact]
    public void An_effect_that_is_stopped_at_once_comes_back()
    {
        _template.Add<ParticleSystem>();
        var effect = _pool.TryGetParticle(_template)!;
        effect.Stop();
        Frames(2);
        Assert.False(effect.Object.Active);
    }

    [Fact]
    public void A_tracker_can_come_late()
    {
        _pool.TryGet(_template);
        PoolStatsTracker tracker = new();
        _pool.PoolTracker = tracker;
        _pool.TryGet(_template);
        Assert.Equal(1, Assert.Single(tracker.Stats.Values).NumCacheMisses);
    }

    [Fact]
    public void What_is_released_by_the_end_of_its_place_ends_too()
    {
        SceneObject place = new("Place");
        var instance = _pool.TryGet(_template, place)!;
        place.Destroyed += _ => instance.Release();
        place.Destroy();
        Frames();
        Assert.True(instance.IsDestroyed);
        Assert.Equal(0, _pool.GetOrCreatePool(_template).AsleepCount);
        Assert.Empty(_pool.SleptContainer.Children);
    }

    [Fact]
    public void After_the_pool_has_gone_what_comes_back_is_destroyed()
    {
        var (asleep, awake) = (_pool.TryGet(_template)!, _pool.TryGet(_template, new SceneObject("Elsewhere"))!);
        asleep.Release();
        var templatePool = _pool.GetOrCreatePool(_template);
        _pool.Dispose();
        awake.Release();
        Frames();
        Assert.True(asleep.IsDestroyed && awake.IsDestroyed);
        Assert.Throws<GameObjectPoolException>(() => templatePool.PrePool(_template, 1));
    }

    sealed class Counter : Component
    {
        public int Created, Started;
        protected override void OnCreated() => Created++;
        protected override void OnStarted() => Started++;
    }

    [Fact]
    public void Who_comes_back_can_begin_anew()
    {
        _template.Add<Counter>();
        _pool.GetOrCreatePool(_template).SimulateAwakeStart = true;
        var instance = _pool.TryGet(_template)!;
        Frames(2);
        var counter = instance.Object.Get<Counter>()!;
        var (created, started) = (counter.Created, counter.Started);
        instance.Release();
        Assert.Same(instance, _pool.TryGet(_template));
        Frames(2);
        Assert.Equal((created + 1, started + 1), (counter.Created, counter.Started));
    }
}
