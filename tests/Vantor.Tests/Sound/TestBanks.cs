using System.Runtime.CompilerServices;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

/// <summary>A small music system, and songs of eight seconds with a click on every beat of 120 bpm.</summary>
static class TestBanks
{
    public const ulong Emitter = 1;

    public static string ClicksFile => Path.Combine(Folder(), "clicks.ogg");

    public static SoundBank System() => Read("""
        <Bank>
          <Parameter name="playing" measures="playing"/>
          <Parameter name="bass" measures="4"/>
          <Event name="start"><StartMusic songSwitch="song"/></Event>
          <Event name="menu"><Segment name="preview" cue="PREV_START"/></Event>
          <Event name="failed"><Halt/></Event>
          <Event name="goOn"><Switch to="flow:continuing"/></Event>
          <Event name="play">
            <Segment name="game" cue="GAME_START" unless="flow:continuing"/>
            <Switch to="flow:none"/>
          </Event>
          <Event name="halt"><Halt/></Event>
          <Event name="resume"><Resume/></Event>
          <Event name="results"><Segment name="results" cue="RESU_START" at="bar"/></Event>
          <Event name="kill"><StopAll/></Event>
          <Event name="tap"><Play sound="clicks" volume="-6"/></Event>
        </Bank>
        """);

    public static SoundBank Song(string name, string metre = "4/4") => Read($"""
        <Song id="{name}" bpm="120" metre="{metre}">
          <Files music="clicks.ogg"/>
          <Segment name="game" from="0" to="4"/>
          <Segment name="preview" from="1" to="2" loop="true"/>
        </Song>
        """);

    public static SoundEngine Engine(ISoundOutput output, params string[] songs)
    {
        var engine = new SoundEngine(output);
        engine.RegisterObject(Emitter);
        engine.LoadBank(System());
        foreach (var song in songs) engine.LoadBank(Song(song));
        return engine;
    }

    public static SoundBank Read(string description) => SoundBank.Read(Pack(description));

    public static byte[] Pack(string description)
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            File.Copy(ClicksFile, Path.Combine(folder, "clicks.ogg"));
            var file = Path.Combine(folder, "bank.xml");
            File.WriteAllText(file, description);
            return SoundBank.Pack(file);
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
