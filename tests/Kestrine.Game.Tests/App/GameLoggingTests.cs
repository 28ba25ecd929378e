using Kestrine.Game.App;

namespace Kestrine.Game.Tests.App;

public sealed class GameLoggingTests
{
    [Theory]
    [InlineData("IOException: No space left on device", true)]
    [InlineData("In a routine: UnauthorizedAccessException: Access to the path is denied.\n   at SafeFile.Write()", true)]
    [InlineData("In a routine: HttpRequestException: Sending failed\n ---> System.IO.IOException: Unable to read data", false)]
    public void Only_what_an_error_says_itself_tells_of_a_full_disk(string message, bool isWriteError) =>
        Assert.Equal(isWriteError, GameLogging.IsWriteError(message));
}
