using Quillon.UI.Pools;
using Vantor;
using Vantor.Graphics;

namespace Quillon.UI.Tests.Pools;

public sealed class GameObjectPoolTests : EngineTest
{
    readonly GameObjectPool pool = new();
    readonly SceneObject template = new("Template");

    [Fact]
    public void A_pool_first_reuses_the_last_released_instance_even_if_it_was_released_twice()
    {
        var (first, second) = (pool.TryGet(template)!, pool.TryGet(template)!);
        var uid = second.Uid;
        first.Release();
        second.Release();
        second.Release();
        Assert.Equal(2, pool.GetOrCreatePool(template).AsleepCount);
        Assert.Same(second, pool.TryGet(template));
        Assert.True(second.Uid > uid && second.Alive && second.Object.ActiveInHierarchy);
        Assert.Same(first, pool.TryGet(template));
    }

    [Fact]
    public void A_pool_creates_and_keeps_no_more_instances_than_its_limits_allow()
    {
        (pool.DefaultMaxCreateSize, pool.DefaultMaxPoolSize) = (2, 1);
        var (first, second) = (pool.TryGet(template)!, pool.TryGet(template)!);
        Assert.Null(pool.TryGet(template));
        first.Release();
        second.Release();
        Frames();
        Assert.True(second.IsDestroyed);
        Assert.Equal((1, 1), (pool.GetOrCreatePool(template).CreatedCount, pool.GetOrCreatePool(template).AsleepCount));
    }

    [Theory]
    [InlineData(PrePoolMode.EnsureCapacity, 3)]
    [InlineData(PrePoolMode.EnsureAvailability, 4)]
    [InlineData(PrePoolMode.IncreaseCapacity, 6)]
    public void Instances_can_be_created_in_advance(PrePoolMode mode, int created)
    {
        pool.TryGet(template);
        pool.PrePool(template, 2, PrePoolMode.IncreaseCapacity);
        pool.PrePool(template, 3, mode);
        Assert.Equal(created, pool.GetOrCreatePool(template).CreatedCount);
    }

    [Fact]
    public void A_particle_effect_returns_to_the_pool_even_if_it_is_stopped_immediately()
    {
        template.Add<ParticleSystem>();
        var effect = pool.TryGetParticle(template)!;
        effect.Stop();
        Frames(2);
        Assert.False(effect.Object.Active);
    }

    [Fact]
    public void A_statistics_tracker_can_be_added_to_a_pool_that_is_already_in_use()
    {
        pool.TryGet(template);
        PoolStatsTracker tracker = new();
        pool.PoolTracker = tracker;
        pool.TryGet(template);
        Assert.Equal(1, Assert.Single(tracker.Stats.Values).NumCacheMisses);
    }

    [Fact]
    public void A_pooled_instance_is_destroyed_with_its_parent_even_if_it_is_released_at_that_moment()
    {
        SceneObject place = new("Place");
        var instance = pool.TryGet(template, place)!;
        place.Destroyed += _ => instance.Release();
        place.Destroy();
        Frames();
        Assert.True(instance.IsDestroyed);
        Assert.Equal(0, pool.GetOrCreatePool(template).AsleepCount);
        Assert.Empty(pool.SleptContainer.Children);
    }

    [Fact]
    public void Instances_released_after_the_pool_was_disposed_are_destroyed()
    {
        var (asleep, awake) = (pool.TryGet(template)!, pool.TryGet(template, new SceneObject("Elsewhere"))!);
        asleep.Release();
        var templatePool = pool.GetOrCreatePool(template);
        pool.Dispose();
        awake.Release();
        Frames();
        Assert.True(asleep.IsDestroyed && awake.IsDestroyed);
        Assert.Throws<GameObjectPoolException>(() => templatePool.PrePool(template, 1));
    }

    sealed class Counter : Component
    {
        public int Created, Started;
        protected override void OnCreated() => Created++;
        protected override void OnStarted() => Started++;
    }

    [Fact]
    public void A_reused_instance_can_get_its_created_and_started_callbacks_again()
    {
        template.Add<Counter>();
        pool.GetOrCreatePool(template).SimulateAwakeStart = true;
        var instance = pool.TryGet(template)!;
        Frames(2);
        var counter = instance.Object.Get<Counter>()!;
        var (created, started) = (counter.Created, counter.Started);
        instance.Release();
        Assert.Same(instance, pool.TryGet(template));
        Frames(2);
        Assert.Equal((created + 1, started + 1), (counter.Created, counter.Started));
    }
}
