/*
 * Checks two helpers that register systems in a dependency container and find them again, either
 * as an ordered family or by the type of a payload.
 */
using Quillon.Framework.Bindory;

namespace Kestrine.Rules.Tests.Tools;

public class SystemFamilyTests
{
    interface ISystem;

    sealed class First : ISystem;

    sealed class Second : ISystem;

    readonly MorvicBindoryBridge container = new(new DiContainer());

    [Fact]
    public void Systems_are_visited_in_the_order_of_their_binding()
    {
        SystemsInstaller<ISystem> systems = new();
        systems.BindAsSystem<Second>(container);
        // Systems are requested between the two bindings on purpose: this early result must not
        // hide the system that is bound next.
        Assert.Single(systems.GetSystems(container));
        systems.BindAsSystem<First>(container);
        Assert.Equal([typeof(Second), typeof(First)], systems.GetSystems(container).Select(system => system.GetType()));
        // Repeated calls return the same collection, so it isn't built again.
        Assert.Same(systems.GetSystems(container), systems.GetSystems(container));
    }

    [Fact]
    public void Each_type_of_payload_is_mapped_to_its_system()
    {
        MappedSystemsInstaller<BasePurchaseDataPayload, ISystem> systems = new();
        // A payload without a system gives null, and having asked early must not prevent the later
        // binding.
        Assert.Null(systems.GetSystem<FeaturedSongPurchaseDataPayload>(container));
        systems.BindSystem<FeaturedSongPurchaseDataPayload, Second>(container);
        systems.BindSystem<LiveOpsBundlePurchaseDataPayload, First>(container);
        Assert.IsType<Second>(systems.GetSystem<FeaturedSongPurchaseDataPayload>(container));
        Assert.Equal([typeof(Second), typeof(First)], systems.GetSystems(container).Select(system => system.GetType()));
    }
}
