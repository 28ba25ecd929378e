/*
 * Sends touches of several fingers to a component on an area of 400 by 400 and notes in heard what
 * it reports. A touch has to begin before it can move or end, and the finger number tells which
 * touch is meant.
 */
using System.Numerics;
using Quillon.UI.Controls;
using Vantor;
using Vantor.Tests.UI;
using Vantor.UI;

namespace Quillon.UI.Tests.Controls;

/// <summary>Components that listen to presses follow one finger at a time, and forget it when they are hidden.</summary>
public sealed class PressTests : UIFixture
{
    readonly List<string> heard = [];

    T AddArea<T>() where T : Component, new() => Add<Image>("area", 0, 0, 400, 400).Object.Add<T>();

    /// <summary>
    /// No frame passes in between, so the component has to forget its finger when it is disabled
    /// and not in a later update.
    /// </summary>
    static void Hide(Component area)
    {
        area.Object.Active = false;
        area.Object.Active = true;
    }

    [Fact]
    public void A_drag_follows_only_the_finger_that_began_it()
    {
        var area = AddArea<UIDragRecognitionComponent>();
        area.AddDragListener(drag => heard.Add($"{drag.Position.X}"));
        area.AddDragEndListener(drag => heard.Add($"end {drag.Position.X}"));
        Touch(TouchPhase.Began, 100, 100, finger: 1);
        Touch(TouchPhase.Began, 300, 100, finger: 2);
        Touch(TouchPhase.Moved, 350, 100, finger: 2);
        Touch(TouchPhase.Ended, 350, 100, finger: 2);
        Touch(TouchPhase.Moved, 150, 100, finger: 1);
        // Ends the drag at its last position, so the finger that is lifted afterwards must not
        // report a second end.
        Hide(area);
        Touch(TouchPhase.Ended, 150, 100, finger: 1);
        // Positions are relative to where the drag began: 100 - 100 = 0, then 150 - 100 = 50.
        Assert.Equal(["0", "50", "end 50"], heard);
    }

    [Fact]
    public void Another_finger_does_not_end_the_hold_of_a_button()
    {
        var button = AddArea<BasicHoldButton>();
        button.ButtonPress = () => heard.Add("press");
        button.ButtonHold = () => heard.Add("hold");
        Touch(TouchPhase.Began, 100, 100, finger: 1);
        Frames(20);
        Tap(300, 100, finger: 2);
        Frames(20);
        // The first finger has been down for about 40 frames, and the tap in between neither
        // interrupted the hold nor counted as a press.
        Assert.Equal(["hold"], heard);
        Touch(TouchPhase.Ended, 100, 100, finger: 1);
        Touch(TouchPhase.Began, 100, 100, finger: 1);
        Hide(button);
        // Longer than the 40 frames that sufficed above, so a hold that was not forgotten would be
        // heard.
        Frames(60);
        Touch(TouchPhase.Ended, 100, 100, finger: 1);
        Assert.Equal(["hold"], heard);
        Tap(100, 100);
        Assert.Equal(["hold", "press"], heard);
    }
}
