using Quillon.Framework.Bindory;

namespace Kestrine.Rules.Tests.Session;

public class BindingTests : RulesTest
{
    public static TheoryData<string> Commands => [.. typeof(MorvicGameSetup).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && (type.IsAssignableTo(typeof(IAuditBaseCommand)) || type.IsAssignableTo(typeof(IRpcBaseCommand))))
        .Select(type => type.FullName!)];

    /// <summary>A command that isn't registered would only be noticed by the player who needs it.</summary>
    [Theory]
    [MemberData(nameof(Commands))]
    public void Every_command_is_registered_and_finds_all_that_it_asks_for(string name)
    {
        var type = typeof(MorvicGameSetup).Assembly.GetType(name)!;
        var messages = type.GetInterfaces().Where(contract => contract.IsGenericType).Select(contract => contract.GenericTypeArguments[0]);
        var registry = Context.GameSetup.GetCommandsRegistry();
        Assert.Contains(type, messages.Select(message => registry.GetAuditCommandType(message) ?? registry.GetRpcCommandType(message)));
        Context.DiContainer!.CreateInstance(type);
    }

    /// <summary>With two instances of a class, one would keep cached values after the other has dropped them.</summary>
    [Fact]
    public void Each_bound_class_has_a_single_instance_under_all_its_types()
    {
        var container = Get<DiContainer>();
        var objects = typeof(MorvicGameSetup).Assembly.GetTypes().Where(type => container.BindingExists(type))
            .Select(type => container.Resolve(type)!).Distinct(ReferenceEqualityComparer.Instance).ToList();
        Assert.Contains(Get<UserStarMilestones>(), objects);
        Assert.Distinct(objects.Select(one => one!.GetType()));
    }

    [Theory]
    [InlineData(typeof(GameConfig), "GameConfig")]
    [InlineData(typeof(LiveOpsCallingCardsConfig), "CallingCardsConfig")]
    [InlineData(typeof(LiveOpsEmojiConfig), "LiveOpsEmojiConfig")]
    public void A_missing_configuration_is_named_by_an_exception(Type missing, string name)
    {
        Root.Unregister(missing);
        Assert.Equal($"{name} is not registered to tessel root", Assert.Throws<InvalidOperationException>(() => Context).Message);
    }

    [Fact]
    public void Settings_that_a_configuration_lacks_are_empty_ones()
    {
        (Config.SeasonSettings, Config.LiveOpsTotaliserEventSettings, Config.LiveOpsEventSettings, Config.ShopSettings) = (null!, null!, null!, null!);
        Assert.NotNull(Get<SeasonSettingsTemplate>());
        Assert.NotNull(Get<ShuffleLiveOpsEventSettings>());
        Assert.Same(Config.LiveOpsTotaliserEventSettings, Get<LiveOpsTotaliserEventSettings>());
    }
}
