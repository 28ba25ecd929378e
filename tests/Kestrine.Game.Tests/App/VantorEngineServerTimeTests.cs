using Kestrine.Game.App;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.App;

public sealed class VantorEngineServerTimeTests
{
    /// <summary>A script that sets a date must get the events of that date.</summary>
    [Fact]
    public void The_server_time_changes_when_the_date_of_the_engine_is_set()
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
