using Quillon.Hosting.Logging;

namespace Quillon.Hosting.Tests.Logging;

public sealed class EngineLogTests : EngineTest
{
    public EngineLogTests()
    {
        Logger.Init([new LoggerToVantor()], 64);
        VantorLogHandler.Install();
        VantorLogHandler.Install();
    }

    public override void Dispose()
    {
        VantorLogHandler.Uninstall();
        Logger.Destroy();
        base.Dispose();
    }

    [Fact]
    public void The_logs_of_the_engine_and_the_game_both_contain_every_message_once()
    {
        EngineLog.Warning("from the engine");
        EngineLog.Error("[egl] lost");
        Logger.WarnCh("audio", "from us");
        LogEntry[] ours = [.. Enumerable.Range(0, Logger.Ring.GetLogSize()).Select(Logger.Ring.GetLogLine)];
        Assert.Equal([(LogLevel.Warn, 0), (LogLevel.Error, 116), (LogLevel.Warn, 0)], ours.Select(entry => (entry.level, entry.errorCode)));
        Assert.Equal([LogKind.Warning, LogKind.Error, LogKind.Warning], Logged.Select(entry => entry.Kind));
        Assert.EndsWith("W\tAUDIO\tfrom us", Logged[2].Message);
        TakeErrors();
    }
}
