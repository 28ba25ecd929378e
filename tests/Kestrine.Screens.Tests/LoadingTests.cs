using Kestrine.Game.UI.Loading;
using Quillon.Serialisation;

namespace Kestrine.Screens.Tests;

public sealed class LoadingTests : IDisposable
{
    readonly Stage stage = new(container =>
    {
        container.Bind<LoadingScreenController>();
        container.Bind<Provider>();
        container.Bind<KestrineAppTime>();
        container.Bind<ConfigHandle<LiveOpsLoadingScreenConfig>>().FromInstance(new ConfigHandle<LiveOpsLoadingScreenConfig>(new()));
        container.Bind<LoadingScreenLiveOpsController>();
        container.Bind<IStreamableImageController>().From<ShippedImages>();
    });

    public void Dispose() => stage.Dispose();

    sealed class Provider : LoadingScreenProvider
    {
        public override int Priority => 0;
        public override bool CanShowLoadingScreenForType(LoadingScreenType type) => type != LoadingScreenType.None;
        public override bool ShouldShowLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider data) => true;
        protected override VantorAsset? GetTemplate(LoadingScreenType type) =>
            new() { id = type == LoadingScreenType.LoadingTitle ? "screens/shell/loading_screen_title" : "loading/default" };
    }

    [Fact]
    public void Requests_to_show_and_hide_loading_screens_run_one_after_another()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        var done = new List<string>();
        controller.Show(LoadingScreenType.LoadingTitle, () => done.Add("first"));
        controller.Show(LoadingScreenType.Default, () => done.Add("second"));
        controller.Hide(() => done.Add("hidden"));
        Assert.True(stage.Until(() => done.Count == 3));
        Assert.Equal("hidden", done[^1]);
        Assert.False(controller.Showing);

        controller.Show(LoadingScreenType.LoadingTitle);
        Assert.True(stage.Until(() => !controller.Transitioning));
        var title = controller.ActiveLoadingScreen!;
        Routine.Start(controller.SwitchLoadingScreen(LoadingScreenType.Default));
        Assert.True(stage.Until(() => controller.ActiveLoadingScreenType == LoadingScreenType.Default));
        Assert.False(title.Object.Active);
        Assert.NotEqual(title, controller.ActiveLoadingScreen);

        controller.RemoveAndDestroyLoadingScreen(LoadingScreenType.Default);
        Assert.True(controller.ActiveLoadingScreen!.Object.Active);
        var covering = controller.ActiveLoadingScreen;
        controller.Hide();
        Assert.True(stage.Until(() => !controller.Showing));
        stage.Frames(2);
        Assert.True(covering.IsDestroyed);

        Routine.Start(controller.SwitchLoadingScreen(LoadingScreenType.LoadingTitle));
        Assert.True(stage.Until(() => controller.ActiveLoadingScreenType == LoadingScreenType.LoadingTitle));
        Assert.True(title.Object.Active);
        controller.Hide();
        Assert.True(stage.Until(() => !title.Object.Active));
    }

    [Fact]
    public void The_next_scene_is_drawn_behind_the_loading_screen()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        var drawn = 0;
        new SceneObject("Next").Add<Vantor.Graphics.Camera>().BeforeDrawing += _ => drawn++;
        controller.Show(LoadingScreenType.LoadingTitle);
        Assert.True(stage.Until(() => !controller.Transitioning));
        // In some window sizes, rounding makes the loading screen larger than the window by this much.
        controller.ActiveLoadingScreen!.Rect.SizeDelta = new(0.01f);
        drawn = 0;
        stage.Frames(3);
        Assert.Equal(3, drawn);
    }

    [Fact]
    public void A_live_ops_loading_screen_keeps_its_picture_until_it_is_hidden()
    {
        Assets.Provide("test/season", new Vantor.Graphics.Texture(4, 4));
        StreamableImage leftHalf = new() { id = "test/season", width = 4, height = 4, rect = new() { width = 2, height = 4 } };
        stage.Get<ConfigHandle<LiveOpsLoadingScreenConfig>>().Set(
            new LiveOpsLoadingScreenConfig { loadingScreens = [new() { id = 1, mainImage = leftHalf }] });
        stage.Get<LoadingScreenLiveOpsController>().RefreshScreens();
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        controller.Show(LoadingScreenType.Default);
        Assert.True(stage.Until(() => !controller.Transitioning));
        var screen = controller.ActiveLoadingScreen!;
        var picture = screen.GetInChildren<RawImage>()!;
        Assert.True(stage.Until(() => picture.Texture));
        Assert.Equal(0.5f, picture.UVArea.Size.X);
        Assert.False(screen.Object.Find("Record")!.Active);

        controller.Hide();
        Assert.True(stage.Until(() => !picture.Texture));
    }

    [Fact]
    public void Requests_to_show_and_hide_a_missing_loading_screen_still_complete()
    {
        var controller = stage.Get<LoadingScreenController>();
        var isDone = false;
        controller.Show(LoadingScreenType.RhythmGame, () => controller.Hide(() => isDone = true));
        Assert.True(stage.Until(() => isDone));
    }

    [Fact]
    public void The_current_loading_screen_stays_if_there_is_none_for_the_requested_type()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        controller.Show(LoadingScreenType.LoadingTitle);
        Assert.True(stage.Until(() => !controller.Transitioning));
        var title = controller.ActiveLoadingScreen!;
        Routine.Start(controller.SwitchLoadingScreen(LoadingScreenType.None));
        stage.Frames(10);
        Assert.Same(title, controller.ActiveLoadingScreen);
        Assert.Equal(ScreenState.Active, title.State);
    }

    [Fact]
    public void A_loading_screen_that_is_still_opening_can_be_replaced()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        controller.Show(LoadingScreenType.LoadingTitle);
        Assert.True(stage.Until(() => controller.ActiveLoadingScreen is { State: ScreenState.TransitioningIn }));
        var title = controller.ActiveLoadingScreen!;
        Routine.Start(controller.SwitchLoadingScreen(LoadingScreenType.Default));
        Assert.True(stage.Until(() => title.State == ScreenState.Inactive));
        controller.Hide();
        Assert.True(stage.Until(() => !controller.Showing));
    }

    /// <summary>When a new player's first song is loaded, the title screen is removed, and the song's loading screen replaces it.</summary>
    [Fact]
    public void A_removed_loading_screen_is_destroyed_as_soon_as_another_one_replaces_it()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        controller.Show(LoadingScreenType.LoadingTitle);
        Assert.True(stage.Until(() => !controller.Transitioning));
        var title = controller.ActiveLoadingScreen!;
        controller.RemoveAndDestroyLoadingScreen(LoadingScreenType.LoadingTitle);
        Routine.Start(controller.SwitchLoadingScreen(LoadingScreenType.Default));
        Assert.True(stage.Until(() => title.IsDestroyed));
        Assert.Equal(ScreenState.Active, controller.ActiveLoadingScreen!.State);
    }

    [Fact]
    public void Simultaneous_requests_for_the_same_loading_screen_share_it()
    {
        var controller = stage.Get<LoadingScreenController>();
        controller.AddLoadingScreenProvider(stage.Get<Provider>());
        var answers = new List<LoadingScreen?>();
        for (var i = 0; i < 2; i++)
            Routine.Start(
                controller.GetLoadingScreenForShowing(LoadingScreenType.Default, LoadingScreenDataProvider.Default, null, answers.Add));
        Assert.True(stage.Until(() => answers.Count == 2));
        Assert.Same(answers[0], answers[1]);
        Assert.Single(stage.Canvas.Screens);
    }
}
