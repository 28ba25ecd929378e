using Vantor.Templates;

namespace Vantor.Tests.Core;

public sealed class StorageTests : EngineTest
{
    string PrefsFile => Path.Combine(Platform.DataFolder, "prefs.json");

    void Restart()
    {
        Engine.Shutdown();
        Engine.Start(Platform);
        Time.Step = 1 / 60.0;
    }

    [Fact]
    public void Preferences_keep_their_types_and_cannot_be_read_by_other_users()
    {
        Prefs.SetInt("int", 5);
        Prefs.SetFloat("float", 2);
        Prefs.SetString("text", "é");
        Prefs.SetString("gone", "x");
        Prefs.SetString("gone", null);
        Restart();
        Assert.Equal((5, 2f, "é"), (Prefs.GetInt("int"), Prefs.GetFloat("float"), Prefs.GetString("text")));
        Assert.Equal((-1, -1f, "none"), (Prefs.GetInt("float", -1), Prefs.GetFloat("int", -1), Prefs.GetString("int", "none")));
        Assert.False(Prefs.Has("gone"));
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(PrefsFile));
    }

    [Theory]
    [InlineData("{ \"a\":")]
    [InlineData("{ \"a\": \"\u00e9\" }")]
    public void A_damaged_file_is_renamed_and_its_previous_version_is_used(string damaged)
    {
        Prefs.SetInt("a", 1);
        Prefs.Save();
        Prefs.SetInt("a", 2);
        Restart();
        // Bytes that aren't valid UTF-8 are noticed only when the text is read.
        File.WriteAllText(PrefsFile, damaged, System.Text.Encoding.Latin1);
        Assert.Equal(1, Prefs.GetInt("a"));
        Assert.True(File.Exists(PrefsFile + ".damaged"));
    }

    [Fact]
    public void A_file_can_be_used_without_a_checksum_but_not_with_a_wrong_one()
    {
        Prefs.SetInt("a", 1);
        Prefs.Save();
        Prefs.SetInt("b", 2);
        Restart();
        var sound = File.ReadAllText(PrefsFile);
        File.WriteAllText(PrefsFile, sound.Replace('1', '7'));
        Assert.Equal((1, 0), (Prefs.GetInt("a"), Prefs.GetInt("b")));
        Restart();
        File.WriteAllText(PrefsFile, sound.Replace('1', '7').TrimEnd());
        Assert.Equal((7, 2), (Prefs.GetInt("a"), Prefs.GetInt("b")));
    }

    [Fact]
    public void The_game_waits_for_a_locked_file_and_never_overwrites_it()
    {
        Prefs.SetInt("a", 1);
        Restart();
        var shortUse = new FileStream(PrefsFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        using Timer end = new(_ => shortUse.Dispose(), null, 100, Timeout.Infinite);
        Assert.Equal(1, Prefs.GetInt("a"));
        Restart();
        using (var other = new FileStream(PrefsFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Assert.Equal(-1, Prefs.GetInt("a", -1));
            Prefs.SetInt("a", 2);
            Assert.False(Prefs.Save());
        }
        Restart();
        Assert.Equal(1, Prefs.GetInt("a"));
    }

    [Fact]
    public void A_folder_in_the_place_of_a_file_is_renamed()
    {
        foreach (var name in (string[])["", ".new", ".previous"]) Directory.CreateDirectory(PrefsFile + name);
        File.WriteAllText(Path.Combine(PrefsFile, "mine.txt"), "kept");
        Prefs.SetInt("a", 1);
        Assert.True(Prefs.Save());
        Restart();
        Assert.Equal(1, Prefs.GetInt("a"));
        Assert.Equal("kept", File.ReadAllText(Path.Combine(PrefsFile + ".damaged", "mine.txt")));
    }

    // Content

    string UseContent(params (string Path, string Text)[] files)
    {
        var folder = Path.Combine(Platform.DataFolder, "content");
        foreach (var (path, text) in files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, path))!);
            File.WriteAllText(Path.Combine(folder, path), text);
        }
        return Assets.ContentFolder = folder;
    }

    public override void Dispose()
    {
        Assets.ContentFolder = null!;
        base.Dispose();
    }

    [Fact]
    public void Every_request_for_an_asset_is_answered_even_if_the_asset_is_broken_or_missing()
    {
        UseContent(("texts/hello.txt", "hi"), ("templates/broken.xml", "<Template>"));
        Assert.Equal("hi", Assets.Load<TextAsset>("hello")!.Text);
        Assert.Same(Assets.Load<TextAsset>("hello"), Assets.LoadAsync<TextAsset>("hello").Result);
        Assert.Null(Assets.Load<TextAsset>("../texts/hello"));

        var answers = new List<Template?>();
        var broken = Assets.LoadAsync<Template>("broken", answers.Add);
        var missing = Assets.LoadAsync<Template>("missing", answers.Add);
        FramesUntil(() => broken.IsDone && missing.IsDone);
        Assert.Equal([null, null], answers);
        Assert.Contains(Logged, e => e.Kind == LogKind.Warning && e.Message.Contains("templates/broken.xml(1)"));
        Assert.Contains(Logged, e => e.Kind == LogKind.Warning && e.Message.Contains("\"missing\""));
    }

    sealed class Download(string file) : IAssetFiles
    {
        public bool Has(string path) => path == file;
        public byte[]? Read(string path) => Has(path) ? "new"u8.ToArray() : null;
    }

    [Theory]
    [InlineData("texts/hello.txt")]
    [InlineData("texts/hello.TXT")]
    public void A_downloaded_asset_overrides_the_shipped_one(string file)
    {
        UseContent(("texts/hello.txt", "hi"), ("texts/other.txt", "as ever"));
        var shipped = Assets.Load<TextAsset>("hello")!;
        var download = new Download(file);
        Assets.Add(download);
        Assert.Equal(("new", "as ever"), (Assets.Load<TextAsset>("hello")!.Text, Assets.Load<TextAsset>("other")!.Text));
        Assets.Remove(download);
        Assert.Equal(("hi", "hi"), (Assets.Load<TextAsset>("hello")!.Text, shipped.Text));
    }

    sealed class SlowDownload : IAssetFiles, IDisposable
    {
        readonly ManualResetEventSlim arrives = new();

        public bool IsAwaited { get; private set; }
        public bool Has(string path) => path == "texts/hello.txt";
        public void Arrive() => arrives.Set();
        public void Dispose() => arrives.Dispose();

        public byte[]? Read(string path)
        {
            IsAwaited = true;
            arrives.Wait();
            return "old"u8.ToArray();
        }
    }

    [Fact]
    public void A_download_that_continues_during_a_restart_does_not_affect_the_next_game()
    {
        UseContent(("texts/hello.txt", "hi"));
        using SlowDownload download = new();
        Assets.Add(download);
        var reading = Assets.LoadAsync<TextAsset>("hello");
        FramesUntil(() => download.IsAwaited);
        Restart();
        download.Arrive();
        // The old download has ended by then, and must have no effect.
        Thread.Sleep(100);
        Assert.Equal("hi", Assets.Load<TextAsset>("hello")!.Text);
        Assert.False(reading.IsDone);
    }

    [Fact]
    public void Loading_a_scene_removes_all_objects_except_persistent_ones()
    {
        UseContent(("templates/scenes/menu.xml", "<Template><Object name='Inside'/></Template>"));
        var old = new SceneObject("old");
        var kept = new SceneObject("kept") { Persistent = true };
        var unloaded = 0;
        Scenes.Unloading += _ => unloaded++;

        var load = Scenes.Load("menu", prepare: roots => Assert.False(roots[0].ActiveInHierarchy));
        load.AllowActivation = false;
        FramesUntil(() => load.Progress == 0.9f);
        Frames(2);
        Assert.True(old && !load.IsDone);
        load.AllowActivation = true;
        Frames();
        Assert.True(old == null && kept && load.Scene == Scenes.Active);
        Assert.Equal(1, unloaded);
        Assert.True(SceneObject.FindInScenes("/menu/Inside") && SceneObject.FindInScenes("kept"));

        var none = Scenes.Load("nowhere");
        FramesUntil(() => none.IsDone);
        Assert.Null(none.Scene);
        Assert.True(SceneObject.FindInScenes("/menu"));

        var extra = Scenes.Load("menu", additive: true);
        FramesUntil(() => extra.IsDone);
        Assert.Equal(2, Scenes.All.Count);
        Scenes.Unload(extra.Scene!);
        Frames();
        Assert.Single(Scenes.All);
    }
}
