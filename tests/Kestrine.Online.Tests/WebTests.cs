/*
 * Runs Web.Send against a local HTTP listener, to check which redirects it follows and what it
 * sends along. Ask answers "/first" with a 302 and other paths with a 200, and records the
 * Authorization header of each request in order of arrival. The tests compare the answer with that
 * list, whose length is the number of requests that reached the listener.
 */
namespace Kestrine.Online.Tests;

public sealed class WebTests
{
    /// <summary>Sends a request to a server that redirects it once, to this location.</summary>
    static async Task<(WebAnswer Answer, List<string?> Credentials)> Ask(string location)
    {
        using var listener = FreePort.Listen(out var address);
        List<string?> credentials = [];
        BackgroundServer.Run(Serve);
        return (await Web.Send(HttpMethod.Get, address + "first", TimeSpan.FromSeconds(20), authorization: "secret"), credentials);

        async Task Serve()
        {
            while (true)
            {
                // The loop has no exit of its own. It ends when the listener is disposed as Ask
                // returns, which makes the pending call fail.
                var context = await listener.GetContextAsync();
                credentials.Add(context.Request.Headers["Authorization"]);
                var isFirst = context.Request.Url!.AbsolutePath == "/first";
                context.Response.StatusCode = isFirst ? 302 : 200;
                // The port is known only at run time, so an absolute location is written with
                // HERE.
                if (isFirst) context.Response.Headers["Location"] = location.Replace("HERE", address);
                context.Response.Close();
            }
        }
    }

    [Theory]
    [InlineData("/second")]
    [InlineData("second")]
    [InlineData("HEREsecond")]
    public async Task A_redirect_is_followed_without_credentials(string location)
    {
        var (answer, credentials) = await Ask(location);
        Assert.True(answer.IsOk, answer.Error);
        Assert.Equal(["secret", null], credentials);
    }

    [Theory]
    [InlineData("//")]
    [InlineData("http://")]
    [InlineData("http:///x")]
    [InlineData("http://[")]
    [InlineData("ftp://127.0.0.1/x")]
    [InlineData("mailto:somebody@example.com")]
    [InlineData("file:///etc/hostname")]
    [InlineData("javascript:1")]
    public async Task A_redirect_is_only_followed_to_a_web_address(string location)
    {
        var (answer, credentials) = await Ask(location);
        Assert.False(answer.IsOk);
        Assert.Single(credentials);
    }

    [Fact]
    public async Task A_redirect_loop_is_abandoned()
    {
        var (answer, credentials) = await Ask("/first");
        // One first request and ten followed redirects make 11. The last 302 is then returned as
        // the answer.
        Assert.Equal((302, 11), (answer.Status, credentials.Count));
    }
}
