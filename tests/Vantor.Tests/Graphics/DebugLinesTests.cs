using Vantor.Graphics;

namespace Vantor.Tests.Graphics;

public sealed class DebugLinesTests : DrawingTest
{
    [Fact]
    public void Debug_lines_are_drawn_over_everything_until_their_time_has_passed()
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
