using Kestrine.Rules.Execution;

namespace Kestrine.Screens.Tests;

/// <summary>The game on a device whose clock is more than a year ahead.</summary>
public sealed class ServerClockTests : PeerTest
{
    protected override void Prepare()
    {
        Time.Step = 1 / 30.0;
        Time.UtcNow = DateTime.UtcNow.AddDays(400);
    }

    [Fact]
    public void A_session_begins_with_the_time_of_the_server() =>
        Assert.InRange(Session.Resolve<KestrineTime>()!.Timestamp, DateTime.UtcNow.AddHours(-1), DateTime.UtcNow.AddHours(1));
}
