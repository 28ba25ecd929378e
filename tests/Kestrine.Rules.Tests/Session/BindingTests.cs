/*
 * Checks the wiring of the rules by reflection over their assembly, so that new commands and bound
 * classes are covered without a change here. The other tests damage the configuration before
 * Context is first used, since the container is built at that moment.
 */
using Quillon.Framework.Bindory;

namespace Kestrine.Rules.Tests.Session;

public class BindingTests : RulesTest
{
    /// <summary>
    /// Names rather than types, so each command shows up as a readable test case; the test looks
    /// the type up again.
    /// </summary>
    public static TheoryData<string> Commands => [.. typeof(MorvicGameSetup).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && (type.IsAssignableTo(typeof(IAuditBaseCommand)) || type.IsAssignableTo(typeof(IRpcBaseCommand))))
        .Select(type => type.FullName!)];

    /// <summary>A command that isn't registered would only be noticed by the player who needs it.</summary>
    [Theory]
    [MemberData(nameof(Commands))]
    public void Every_command_is_registered_and_can_be_created(string name)
    {
        var type = typeof(MorvicGameSetup).Assembly.GetType(name)!;
        var messages = type.GetInterfaces().Where(contract => contract.IsGenericType).Select(contract => contract.GenericTypeArguments[0]);
        var registry = Context.GameSetup.GetCommandsRegistry();
        // The registry is keyed by message, which is one of the type arguments of the command's
        // interfaces. It is enough if one of them leads back to the command.
        Assert.Contains(type, messages.Select(message => registry.GetAuditCommandType(message) ?? registry.GetRpcCommandType(message)));
        Context.DiContainer!.CreateInstance(type);
    }

    /// <summary>With two instances of a class, one would keep cached values after the other has dropped them.</summary>
    [Fact]
    public void A_class_that_is_bound_to_several_types_has_only_one_instance()
    {
        var container = Get<DiContainer>();
        // Comparing by reference merges one instance bound to several types. If a class still
        // appears twice afterwards, it has two instances.
        var objects = typeof(MorvicGameSetup).Assembly.GetTypes().Where(type => container.BindingExists(type))
            .Select(type => container.Resolve(type)!).Distinct(ReferenceEqualityComparer.Instance).ToList();
        // Guards against an empty list, with which the next check would pass.
        Assert.Contains(Get<UserStarMilestones>(), objects);
        Assert.Distinct(objects.Select(one => one!.GetType()));
    }

    [Theory]
    [InlineData(typeof(GameConfig), "GameConfig")]
    [InlineData(typeof(LiveOpsCallingCardsConfig), "CallingCardsConfig")]
    [InlineData(typeof(LiveOpsEmojiConfig), "LiveOpsEmojiConfig")]
    public void The_exception_for_a_missing_configuration_contains_its_name(Type missing, string name)
    {
        // Must come before the first use of Context, whose creation throws.
        Root.Unregister(missing);
        Assert.Equal($"{name} is not registered to tessel root", Assert.Throws<InvalidOperationException>(() => Context).Message);
    }

    [Fact]
    public void Settings_missing_from_the_configuration_are_replaced_by_empty_ones()
    {
        Config.SeasonSettings = null!;
        Config.LiveOpsTotaliserEventSettings = null!;
        Config.LiveOpsEventSettings = null!;
        Config.ShopSettings = null!;
        Assert.NotNull(Get<SeasonSettingsTemplate>());
        Assert.NotNull(Get<ShuffleLiveOpsEventSettings>());
        // The replacement is also stored in Config, so both sides share one object.
        Assert.Same(Config.LiveOpsTotaliserEventSettings, Get<LiveOpsTotaliserEventSettings>());
    }
}
