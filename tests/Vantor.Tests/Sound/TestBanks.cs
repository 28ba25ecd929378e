using System.IO.Compression;
using System.Runtime.CompilerServices;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

/// <summary>A small music system, and songs of eight seconds with a click on every beat of 120 bpm.</summary>
static class TestBanks
{
    public const ulong Emitter = 1;

    public static byte[] System() => Pack("""
        <Bank name="system">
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

    public static byte[] Song(string name) => Pack($"""
        <Bank name="song_{name}">
          <Song name="{name}" bpm="120" sound="clicks">
            <Segment name="preview" from="4" to="8"/>
          </Song>
        </Bank>
        """);

    public static SoundEngine Engine(ISoundOutput output, params string[] songs)
    {
        var engine = new SoundEngine(output);
        engine.RegisterObject(Emitter);
        Assert.Equal(SoundResult.Success, engine.LoadBank(System(), out _));
        foreach (string song in songs) Assert.Equal(SoundResult.Success, engine.LoadBank(Song(song), out _));
        return engine;
    }

    public static byte[] Pack(string description)
    {
        using var image = new MemoryStream();
        using (var zip = new ZipArchive(image, ZipArchiveMode.Create, leaveOpen: true))
        {
            using (var writer = new StreamWriter(zip.CreateEntry("bank.xml").Open())) writer.Write(description);
            zip.CreateEntryFromFile(Path.Combine(Folder(), "clicks.ogg"), "clicks.ogg", CompressionLevel.NoCompression);
        }
        return image.ToArray();
    }

    static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
