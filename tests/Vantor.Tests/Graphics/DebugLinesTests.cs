using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class DebugLinesTests : DrawingTest
{
    [Fact]
    public void Lines_lie_over_everything_until_their_time_is_over_and_only_while_they_are_shown()
    {
        AddSquare(new(0, 0, -5), 40, Color.White);
        void Draw() => DebugLines.Add(new(-20, 0, 0), new(20, 0, 0), new(1, 0, 0), seconds: 0.02f);
        Draw();
        Assert.Equal("FFFFFF", ColorAt(0, 0));
        DebugLines.Shown = true;
        Draw();
        Assert.Equal(["FF0000", "FFFFFF"], Colors(new(0, 0), new(0, 5)));
        Assert.Equal("FF0000", ColorAt(0, 0));
        Assert.Equal("FFFFFF", ColorAt(0, 0));
    }
}
