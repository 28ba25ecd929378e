using System.Globalization;
using System.Xml.Linq;

namespace Vantor.Sound;

/// <summary>A posted event: the object that it's for, and the callback for the music that it starts.</summary>
struct SoundPost
{
    public ulong Object;
    public uint PlayingId;
    public SoundCallbackType Mask;
    public SoundCallback? Callback;
}

/// <summary>
/// One action of an event, written as an element in a bank. With <c>if="group:state"</c> or <c>unless="group:state"</c>, it depends on a
/// switch.
/// </summary>
abstract class SoundAction
{
    (uint Group, uint State) condition;
    bool wanted;

    public bool Applies(SoundEngine engine, ulong on) =>
        condition.Group == 0 || engine.SwitchIs(condition.Group, condition.State, on) == wanted;

    public abstract void Run(SoundEngine engine, ref SoundPost post);

    public static SoundAction Read(XElement element, Func<string, SoundClip> clip)
    {
        SoundAction action = element.Name.LocalName switch
        {
            "Play" => new PlayClip(PlayClip.FilesOf(element).Select(clip).ToArray(), Gain(element, "volume")),
            "StartMusic" => new StartMusic(SoundId.Of(SoundBank.Text(element, "songSwitch"))),
            "Segment" => new EnterSegment(new SegmentEntry(SoundBank.Text(element, "name"), (string?)element.Attribute("cue"),
                Frames(element, "fade"), (string?)element.Attribute("at") == "bar")),
            "Silence" => new LeaveSegment(Frames(element, "fade")),
            "Halt" => new HaltMusic(Frames(element, "fade")),
            "Resume" => new ResumeMusic(),
            "Switch" => new ChangeSwitch(Pair(SoundBank.Text(element, "to"))),
            "Volume" => new ChangeVolume((string?)element.Attribute("of"), Gain(element, "to"), Number(element, "over", 0)),
            "StopAll" => new StopEverything(),
            _ => throw new InvalidDataException($"Unknown action '{element.Name}'."),
        };

        string? when = (string?)element.Attribute("if"), unless = (string?)element.Attribute("unless");
        if ((when ?? unless) is { } pair) action.condition = Pair(pair);
        action.wanted = when != null;
        return action;
    }

    static (uint, uint) Pair(string pair)
    {
        var colon = pair.IndexOf(':');
        if (colon < 0) throw new InvalidDataException($"'{pair}' is no 'group:state'.");
        return (SoundId.Of(pair.AsSpan(0, colon)), SoundId.Of(pair.AsSpan(colon + 1)));
    }

    static double Number(XElement element, string attribute, double otherwise) =>
        (string?)element.Attribute(attribute) is { } text ? double.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    /// <summary>Reads a volume, which is written in dB. −96 and below means silence.</summary>
    static float Gain(XElement element, string attribute)
    {
        var volume = Number(element, attribute, 0);
        return volume <= -96 ? 0 : (float)Math.Pow(10, volume / 20);
    }

    static int Frames(XElement element, string attribute) =>
        Math.Max(Passage.ShortFade, (int)(Number(element, attribute, 0) * ISoundOutput.Rate));
}

/// <summary>Plays several sounds in turn, one at each event, so that repetitions don't get boring.</summary>
sealed class PlayClip(SoundClip[] clips, float gain) : SoundAction
{
    /// <summary>
    /// Ten milliseconds. A sound isn't started twice within this time: it would only be louder, and many rewards at once would be
    /// deafening.
    /// </summary>
    const int Together = ISoundOutput.Rate / 100;

    int next;

    public static string[] FilesOf(XElement element) =>
        SoundBank.Text(element, "sound").Split(' ').Select(name => name + ".ogg").ToArray();

    public override void Run(SoundEngine engine, ref SoundPost post)
    {
        var clip = clips[next];
        var now = engine.Output.Heard;
        next = (next + 1) % clips.Length;
        if (now - clip.Began is >= 0 and < Together) return;
        clip.Began = now;
        engine.Output.Play(clip, gain);
    }
}

sealed class StartMusic(uint songSwitch) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post)
    {
        engine.SongSwitch = (songSwitch, post.Object);
        engine.Music.Start(post.PlayingId, post.Mask, post.Callback);
    }
}

sealed class EnterSegment(SegmentEntry entry) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.Music.Enter(entry);
}

sealed class LeaveSegment(int fade) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.Music.Leave(fade);
}

sealed class HaltMusic(int fade) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.Music.Halt(fade);
}

sealed class ResumeMusic : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.Music.Resume();
}

sealed class ChangeSwitch((uint Group, uint State) to) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.SetSwitch(to.Group, to.State, post.Object);
}

/// <summary>Changes the volume of "music", of "sounds", or of everything.</summary>
sealed class ChangeVolume(string? of, float gain, double seconds) : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.SetVolume(of, gain, seconds);
}

sealed class StopEverything : SoundAction
{
    public override void Run(SoundEngine engine, ref SoundPost post) => engine.StopAll();
}
