using Kestrine.Model.RemoteConfiguration;
using Kestrine.Online.Accounts;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tests;
using Kestrine.Tests;
using Kestrine.Workshop.Overlay;
using Quillon.Serialisation;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Workshop.Tests;

/// <summary>A server with a running A/B test, and a tester who wants to choose the variant.</summary>
public sealed class ABTestStartTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerProcess peer;
    readonly PeerConnection on;

    public ABTestStartTests()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Engine.Start(platform);
        Config.ResetConfigs();
        ABTest prices = new()
        {
            id = "prices", targetType = ABTestTarget.ABTestAllUsers, state = ABTestState.ABTestRunning,
            variants = [new() { id = "usual" }, new() { id = "other" }],
        };
        SafeFile.Write(Path.Combine(folder, "abtests"), new GetABTestsResp { abTests = [prices] }.ToBytes());
        peer = new(folder);
        on = new(peer);
    }

    public void Dispose()
    {
        on.Dispose();
        peer.Dispose();
        Config.ResetConfigs();
        ConfigFiles.CacheFolder = "";
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void The_testers_choice_of_variants_reaches_the_server_before_the_session_begins()
    {
        new DeviceSettings().Developer.SelectABTestsEnabled.Value = true;
        DiContainer? session = null;
        Routine.Start(GameStart.Begin(begun => session = begun));
        SelectABTestScreen? screen = null;
        Eventually.Await(
            () => (screen = SceneObject.FindAll<SelectABTestScreen>().FirstOrDefault()) is { State: ScreenState.Active }, Engine.Frame);
        Assert.Null(session);
        var group = Assert.Single(screen!.Items);
        group.Toggle!.Toggle();
        group.ABTestItems[0].Object.GetInChildren<Controls.ToolDropDown>()!.Choose(1);
        screen.Object.Find("Apply")!.Get<UIButton>()!.OnTapped();
        Eventually.Await(() => session != null, Engine.Frame);
        var stored = Assert.Single(Directory.GetFiles(Path.Combine(folder, "allocations")));
        var allocation = Assert.Single(
            SafeFile.Read(stored, static bytes => ProtoItem.FromBytes<AbTestUserAllocations>(bytes))!.allocations);
        Assert.Equal(("prices", "other"), (allocation.abTestId, allocation.variantId));
    }

    [Fact]
    public void A_tester_who_has_seen_the_sign_in_screen_is_not_asked_about_AB_tests()
    {
        new DeviceSettings().Developer.SelectABTestsEnabled.Value = true;
        LoginPrefs.ShowPlayerLogin = true;
        DiContainer? session = null;
        Routine.Start(GameStart.Begin(begun => session = begun));
        Eventually.Await(() => session != null || SceneObject.FindAll<SelectABTestScreen>().Length > 0, Engine.Frame);
        Assert.NotNull(session);
    }
}
