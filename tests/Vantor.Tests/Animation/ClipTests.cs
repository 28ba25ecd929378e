using System.Numerics;
using Vantor.Animation;
using Vantor.Tests.Core;
using Vantor.UI;

namespace Vantor.Tests.Animation;

public sealed class ClipTests : EngineTest
{
    const string Swing = """
        # A door that swings, and its bell.
        length 1
        . angles.y 0,0,90,90 1,90,90,90
        Bell/Icon position.x 0,0 0.5,10
        Missing scale 0,1 1,2
        at 0.5 Ring high
        at 1 Close
        """;

    sealed class Listener : Component
    {
        public readonly List<string> Heard = [];
        void Ring(string how) => Heard.Add("ring " + how);
        void Close() => Heard.Add("close");
    }

    readonly SceneObject door = new("Door");
    readonly SceneObject icon;
    readonly Listener listener;
    readonly ClipPlayer player;

    public ClipTests()
    {
        icon = new("Icon", new SceneObject("Bell", door));
        listener = door.Add<Listener>();
        player = door.Add<ClipPlayer>(p => p.Clips = [Clip.Parse("doors/swing", Swing)]);
    }

    [Fact]
    public void A_clip_moves_the_objects_it_names()
    {
        player.Clips[0].Sample(door, 0.5f);
        Assert.Equal(45, door.LocalAngles.Y, 2);
        Assert.Equal(10, icon.LocalPosition.X, 3);
    }

    [Fact]
    public void A_played_clip_raises_each_event_once_and_ends_in_its_last_pose()
    {
        Assert.True(player.Play("swing"));
        Frames(59);
        Assert.True(player.IsPlaying);
        Assert.Equal(["ring high"], listener.Heard);
        Frames(3);
        Assert.False(player.IsPlaying);
        Assert.Equal(["ring high", "close"], listener.Heard);
        Assert.Equal(90, door.LocalAngles.Y, 2);
        Assert.False(player.Play("none"));
    }

    [Fact]
    public void A_clip_can_run_backwards_or_stand_still_or_loop()
    {
        player.Speed = -1;
        player.Play();
        Assert.Equal(90, door.LocalAngles.Y, 2);
        Frames(30);
        Assert.Equal(45, door.LocalAngles.Y, 0);
        player.Speed = 0;
        Frames(30);
        Assert.Equal(45, door.LocalAngles.Y, 0);
        player.Current!.Loop = true;
        player.Speed = 1;
        Frames(60);
        Assert.Equal(45, door.LocalAngles.Y, 0);
        Assert.Equal(["close", "ring high"], listener.Heard);
    }

    [Fact]
    public void The_old_pose_is_mixed_with_the_new_one_during_a_fade()
    {
        var shut = Clip.Parse("shut", ". angles.y 0,0 1,0");
        player.Play();
        player.Speed = 1;
        Frames(30);
        var before = door.LocalAngles.Y;
        player.Play(shut, 0.5f);
        Frames(15);
        Assert.Equal(before / 2, door.LocalAngles.Y, 0);
        Frames(20);
        Assert.Equal(0, door.LocalAngles.Y, 2);
    }

    [Theory]
    [InlineData("length 1\n. colour 0,0 1,1", "x(2)")]
    [InlineData(". alpha 0,0 zero", "x(1)")]
    [InlineData("nonsense", "x(1)")]
    public void The_error_message_for_an_invalid_clip_contains_the_line(string text, string place) =>
        Assert.StartsWith(place, Assert.Throws<FormatException>(() => Clip.Parse("x", text)).Message);
}
