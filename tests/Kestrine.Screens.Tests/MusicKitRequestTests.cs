using Kestrine.Screens.MusicKit;

namespace Kestrine.Screens.Tests;

public sealed class MusicKitRequestTests : IDisposable
{
    readonly Stage stage = new(static container =>
    {
        container.Bind<DeviceSettings>();
        container.Bind<MusicKitLog>();
        container.Bind<MusicKitNativeInterface>();
    });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_listener_that_requests_a_token_twice_gets_a_single_answer()
    {
        var kit = stage.Get<MusicKitNativeInterface>();
        List<string> heard = [];
        Action<string, MusicKitNativeInterface.RequestUserTokenResultCode> first = (_, _) => heard.Add("first");
        foreach (var listener in new[] { first, (_, _) => heard.Add("second"), first }) kit.RequestMusicKitUserToken("", listener);
        Assert.True(stage.Until(() => heard.Count > 0));
        Assert.Equal(["first", "second"], heard);
    }
}
