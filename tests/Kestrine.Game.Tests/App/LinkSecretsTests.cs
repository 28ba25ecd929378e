using Kestrine.Game.Attribution;

namespace Kestrine.Game.Tests.App;

public sealed class LinkSecretsTests
{
    [Theory]
    [InlineData("""{"harrowby_id_action":"login","p":"SECRET"}""", """{"harrowby_id_action":"login","p":"..."}""")]
    [InlineData("""{"click_event":{"p" : "SE\"CRET","campaign":"spring"}}""", """{"click_event":{"p" : "...","campaign":"spring"}}""")]
    [InlineData("""{"p":{"x":"SECRET"}}""", null)]
    [InlineData("""{"link":"https://a.b/?x=1\u0026p=SECRET\u0026y=2"}""", """{"link":"https://a.b/?x=1\u0026p=...\u0026y=2"}""")]
    [InlineData("/HarrowbyID?harrowby_id_action=login&p=SECRET", "/HarrowbyID?harrowby_id_action=login&p=...")]
    [InlineData("https://a.b/?to=%2FHarrowbyID%3Fa%3D1%26p%3DSECRET&map=here", "https://a.b/?to=%2FHarrowbyID%3Fa%3D1%26p%3D...&map=here")]
    [InlineData("""{"p":"SECRET""", null)]
    [InlineData("""{"map":"here","campaign":"p"}""", """{"map":"here","campaign":"p"}""")]
    public void Sign_in_secrets_in_links_stay_out_of_the_log(string link, string? expected)
    {
        var shown = LinkSecrets.Hide(link);
        if (expected is not null) Assert.Equal(expected, shown);
        Assert.DoesNotContain("SECRET", shown);
        Assert.DoesNotContain(
            "SECRET", AppAttributionData.CreateFromDeepLinkEvent(AppAttribututionEventSource.AttributionData, link)!.ToString());
    }
}
