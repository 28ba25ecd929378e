using Kestrine.Game.App;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.App;

public sealed class VantorEngineServerTimeTests
{
    /// <summary>A script that chooses a day must see the events of that day.</summary>
    [Fact]
    public void Server_time_follows_a_date_that_was_set_for_the_engine()
    {
        using HeadlessPlatform platform = new();
        Engine.Start(platform);
        try
        {
            var time = VantorEngineServerTime.Create();
            Assert.Equal(DateTime.UtcNow, time.GetCurrentTime(), TimeSpan.FromMinutes(1));
            Time.UtcNow = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);
            Assert.Equal(Time.UtcNow, time.GetCurrentTime(), TimeSpan.FromMinutes(1));
        }
        finally { Engine.Shutdown(); }
    }
}
