using Kestrine.Game.App;
using Quillon.Base.Logging;
using Quillon.Base.Text;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.App;

public sealed class GameLoggingTests
{
    [Theory]
    [InlineData("IOException: No space left on device", true)]
    [InlineData("In a routine: UnauthorizedAccessException: Access to the path is denied.\n   at SafeFile.Write()", true)]
    [InlineData("In a routine: HttpRequestException: Sending failed\n ---> System.IO.IOException: Unable to read data", false)]
    public void Only_the_outermost_exception_decides_whether_an_error_is_a_write_error(string message, bool isWriteError) =>
        Assert.Equal(isWriteError, GameLogging.IsWriteError(message));

    /// <summary>Log entries contain only the time of day, and the game may run for several days.</summary>
    [Fact]
    public void The_log_file_contains_each_date_once()
    {
        using HeadlessPlatform platform = new();
        Engine.Start(platform);
        LogFile file = new();
        file.Init();
        DateTime evening = new(2027, 1, 1, 23, 59, 0);
        foreach (var minutes in (int[])[0, 0, 2, 4322])
            file.HandleLog(0, new() { timestamp = evening.AddMinutes(minutes), message = new CharArray().Write("Hello") });
        file.Destroy();
        Assert.Equal(
            ["2027-01-01", "23:59", "23:59", "2027-01-02", "00:01", "2027-01-05", "00:01"],
            File.ReadLines(LogFile.Path).Select(static line => line.Length > 10 ? line[..5] : line));
        Engine.Shutdown();
    }
}
