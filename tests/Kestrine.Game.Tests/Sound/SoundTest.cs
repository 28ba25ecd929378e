/*
 * Builds the environment in which the sound tests run: an engine on a headless platform, a
 * temporary content folder with the banks of two small songs, and a container with the sound
 * services. The constructor sets these up in that order and finally loads the game's music
 * project, while Dispose takes them down. Tests reach the services through the properties, start a
 * song with `Start` and let time pass with `Frames` or `FramesUntil`. Engine, time step, content
 * folder and configurations are static, so tests that use them must not overlap.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using Kestrine.Game.App;
using Kestrine.Game.Delivery;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Sound;
using Quillon.Base.Signals;
using Quillon.Base.Storage;
using Quillon.Framework.Bindory;
using Quillon.Framework.Events;
using Quillon.Hosting.Contexts;
using Quillon.Hosting.Routines;
using Quillon.Serialisation;
using Vantor;
using Vantor.Platforms;
using Vantor.Sound;

namespace Kestrine.Game.Tests.Sound;

/// <summary>The game's sound services with the real sound engine, which is silent here and advances with the engine's frames.</summary>
public abstract class SoundTest : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor's body, so this keeps the folder that was set
    /// before the test replaces it.
    /// </summary>
    protected readonly string GameContent = Assets.ContentFolder;
    readonly string content = Directory.CreateTempSubdirectory().FullName;
    readonly HeadlessPlatform platform = new();
    readonly DiContext context;

    protected readonly ConfigHandle<GameConfig> GameConfigHandle = new(new TesselRoot());
    protected readonly ConfigHandle<AudioConfig> AudioConfigHandle = new(new TesselRoot());

    protected SoundTest()
    {
        Engine.Start(platform);
        // A frame counts as 1/60 second however long it really takes, so the tests can convert
        // frames to seconds.
        Time.Step = 1 / 60.0;
        Assets.ContentFolder = content;
        // The songs differ only in their id. At 120 beats per minute, a bar of four beats lasts 2
        // seconds, and that is where the tests hear the preview begin.
        foreach (var song in new[] { "a", "b" })
            AddBank(song, $"""
                <Song id="{song}" bpm="120">
                  <Files music="clicks.ogg"/>
                  <Segment name="preview" from="1" to="2" loop="true"/>
                  <Segment name="glue" from="0" to="1" loop="true"/>
                </Song>
                """);

        // As in baked content, each setting refers to the event of the same name.
        var audio = GameConfigHandle.Data.Audio;
        // Reflection also covers triggers that are added to the template later. Their property
        // names must match events of the sound project.
        foreach (var property in typeof(AudioTemplate).GetProperties().Where(property => property.PropertyType == typeof(AudioTrigger)))
            property.SetValue(audio, Trigger(property.Name));
        audio.IsMusicPlayingRtpc = new WwiseRtpc { rtpcId = SoundId.Of("IsMusicPlayingRtpc") };
        // This state selects neither of the two songs.
        audio.ResetMusicSwitch = new WwiseSwitch { switchId = SoundId.Of("song"), switchState = SoundId.Of("none") };

        context = DiContext.Create<DiContext>("sound");
        var container = context.Container;
        container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
        container.Bind<IDiUpdater>().From<DiVantorBehaviour>();
        // The services share these instances with the tests, so a test can change a setting, such
        // as MusicSystemStart, and the player reads the new value.
        container.Bind<ConfigHandle<GameConfig>>().FromInstance(GameConfigHandle);
        container.Bind<ConfigHandle<AudioConfig>>().FromInstance(AudioConfigHandle);
        container.Bind<IPrefsStorage>().From<MemoryPrefsStorage>();
        container.Bind<EventBus>().FromInstance(new EventBus());
        container.Bind<TesselAssetLoader>();
        container.Bind<NetworkMonitor>();
        container.Bind<Signal<AppAssetBundleDownloadActiveChanged>>();
        container.Bind<AppAssetBundleQueue>().Lazy();
        container.Bind<SongAssetLoader>().Lazy();
        container.Bind<AudioBankLoader>();
        container.Bind<QuillAudio>();
        container.Bind<PlaybackSpeed>();
        container.Bind<MusicPlayerPlaybackTime>();
        container.Bind<Signal<MusicStarted>>().FromInstance(new Signal<MusicStarted>());
        container.Bind<MusicPlayer>();
        container.Bind<Signal<KestrineAudioStateMenuSubFlowChangedEvent>>().FromInstance(
            new Signal<KestrineAudioStateMenuSubFlowChangedEvent>());
        container.Bind<KestrineAudioState>();

        // This comes after the bindings, since it resolves QuillAudio. The project is read through
        // GameContent because the engine's content folder now points to the temporary one.
        Audio.Setup(SoundBank.Read(SoundBank.Pack(Path.Combine(GameContent, "sounds/music.xml"))));
    }

    protected DiVantorContainer Container => context.Container;
    /// <summary>
    /// The tests rely on getting the same instance with each access, for example when they add a
    /// listener and start the music in separate statements.
    /// </summary>
    protected QuillAudio Audio => context.Container.Resolve<QuillAudio>()!;
    protected AudioBankLoader Banks => context.Container.Resolve<AudioBankLoader>()!;
    protected MusicPlayer Music => context.Container.Resolve<MusicPlayer>()!;
    protected MusicPlayerPlaybackTime Clock => context.Container.Resolve<MusicPlayerPlaybackTime>()!;
    protected KestrineAudioState State => context.Container.Resolve<KestrineAudioState>()!;
    protected EventBus Events => context.Container.Resolve<EventBus>()!;

    /// <summary>
    /// The name is used for both the switch state and the bank. It must be a or b, unless the load
    /// is meant to fail.
    /// </summary>
    protected static SongTemplate Song(string name, uint id) => new()
    {
        id = id,
        idLabel = name,
        BPM = 120,
        WwiseSwitch = new WwiseSwitch { switchId = SoundId.Of("song"), switchState = SoundId.Of(name) },
        audioAsset = new VantorAsset { id = name },
    };

    /// <summary>
    /// The trigger, its event and the engine's event share one id that is computed from the name,
    /// so a name is enough to reach an event of the project.
    /// </summary>
    protected static AudioTrigger Trigger(string eventName) => new()
    {
        id = SoundId.Of(eventName),
        idLabel = eventName,
        audioEvent = new AudioEvent
        {
            id = SoundId.Of(eventName), idLabel = eventName, wwiseEvent = new WwiseEvent { eventId = SoundId.Of(eventName) },
        },
    };

    /// <summary>
    /// Returns once the song's Game music has begun, with the clock near zero, so that a test can
    /// count its frames from there.
    /// </summary>
    protected void Start(SongTemplate song)
    {
        Music.StartMusicSystem();
        var playing = false;
        Music.PrepareNextMusic(song, playImmediately: true, _ =>
        {
            // The listener is added before the event that leads to this state, and both wait until
            // the song is loaded.
            Music.ListenForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.OneOff, _ => playing = true);
            Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayFlowEnter);
        });
        FramesUntil(() => playing);
    }

    protected static void Frames(int count = 1)
    {
        for (var i = 0; i < count; i++) Engine.Frame();
    }

    /// <summary>
    /// Loading and callbacks only advance with the engine, so a frame runs between the checks of
    /// the condition.
    /// </summary>
    protected static void FramesUntil(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    public virtual void Dispose()
    {
        Assets.ContentFolder = GameContent;
        // Configurations that were read from this test's folder are empty, and would stay cached for all other tests in this process.
        Game.Configuration.Config.ResetConfigs();
        // The engine stops before its platform is disposed of and before the folder with its banks
        // is deleted.
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(content, recursive: true);
        GC.SuppressFinalize(this);
    }

    void AddBank(string name, string description)
    {
        // The loader finds a bank in this folder by the id of its asset, so the file bears the
        // song's name.
        var folder = Path.Combine(content, "baked", "sounds");
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, name + ".bank"), Pack(description));
    }

    byte[] Pack(string description)
    {
        // The description refers to clicks.ogg by its bare name, so the file must lie beside
        // bank.xml. Both are overwritten for the second song.
        File.Copy(Path.Combine(Folder(), "../../Vantor.Tests/Sound/clicks.ogg"), Path.Combine(content, "clicks.ogg"), overwrite: true);
        var file = Path.Combine(content, "bank.xml");
        File.WriteAllText(file, description);
        return SoundBank.Pack(file);
    }

    /// <summary>
    /// The compiler fills in the path of this source file if the argument is omitted, so the sample
    /// is found whatever the working directory is.
    /// </summary>
    static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
