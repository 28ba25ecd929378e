using Kestrine.Game.Delivery.Files;
using Kestrine.Game.UI.Loading;
using Kestrine.Tests;
using Quillon.Base.Storage;
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Delivery;

public sealed class StreamableImageControllerTests : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly WebFiles web = new();
    readonly FileStorage storage;
    readonly StreamableImageController images;
    readonly List<Texture?> answers = [];

    public StreamableImageControllerTests()
    {
        Engine.Start(platform);
        // The game's own setup needs classes from projects that this one doesn't reference.
        AppLifeCycleSetup.ResourceInstance = new SceneObject("Setup").Add<AppLifeCycleSetup>();
        storage = new(Path.Combine(platform.DataFolder, "streamedimages"));
        images = new(Quillon.Hosting.Contexts.AppContext.Instance.Container.Resolve<AppCoroutineRunner>()!, storage, settings: null);
        Texture picture = new(2, 1, [255, 0, 0, 255, 0, 0, 255, 255]);
        web.Files["picture"] = picture.EncodePng();
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        web.Dispose();
    }

    StreamableImage At(string path, string id = "picture") => new() { id = id, url = web.Address + path };

    void Take(Texture? texture) => answers.Add(texture);
    void TakeToo(Texture? texture) => answers.Add(texture);

    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    [Fact]
    public void A_picture_shared_by_several_listeners_is_kept_until_the_last_listener_is_removed()
    {
        images.LoadImage(At("picture"), Take);
        images.LoadImage(At("picture"), TakeToo);
        Until(() => answers.Count == 2);
        Assert.Equal((2, 1), (answers[0]!.Width, web.Asked.Count));
        Assert.Same(answers[0], answers[1]);
        images.RemoveInterestInImage(At("picture"), Take);
        // Removing a listener twice mustn't release the picture that another one still shows.
        images.RemoveInterestInImage(At("picture"), Take);
        Assert.True(answers[0]);
        images.RemoveInterestInImage(At("picture"), TakeToo);
        Assert.False(answers[0]);
        // The device has the picture on its disk now.
        Assert.True(images.TestImageDownloaded(At("picture")));
        images.LoadImage(At("picture"), Take);
        Until(() => answers.Count == 3);
        Assert.True(answers[2] && web.Asked.Count == 1);
    }

    [Fact]
    public void A_picture_requested_without_a_listener_does_not_stay_in_memory()
    {
        images.LoadImage(At("picture"), null);
        images.LoadImage(At("picture"), Take);
        Until(() => answers.Count == 1);
        Assert.True(answers[0]);
        images.RemoveInterestInImage(At("picture"), Take);
        Assert.False(answers[0]);
        LiveOpsLoadingScreenData season = new(images, new() { mainImage = At("picture", "season") });
        season.LoadIfNecessary(static _ => { });
        Until(() => !season.IsDownloading);
        Assert.True(season.IsAvailable);
    }

    [Fact]
    public void A_damaged_copy_is_downloaded_again()
    {
        storage.Store([1, 2, 3], "picture");
        images.LoadImage(At("picture"), Take);
        Until(() => answers.Count == 1);
        Assert.True(answers[0] && web.Asked.Count == 1);
    }

    [Fact]
    public void At_most_four_pictures_load_in_parallel_and_each_request_is_answered()
    {
        TaskCompletionSource ready = new();
        web.Ready = ready.Task;
        for (var i = 0; i < 6; i++) images.LoadImage(At($"missing{i}", $"{i}"), Take);
        images.LoadImage(At("unwanted"), Take);
        images.RemoveInterestInImage(At("unwanted"), Take);
        Until(() => web.Asked.Count == 4);
        for (var i = 0; i < 10; i++) Engine.Frame();
        Assert.Equal(4, web.Asked.Count);
        ready.SetResult();
        Until(() => answers.Count == 6);
        Assert.Equal((0, 6), (answers.Count(static answer => answer), web.Asked.Count));
    }

    [Theory]
    [InlineData("", "http://127.0.0.1/picture")]
    [InlineData("picture", "")]
    [InlineData("picture", "file:///etc/passwd")]
    public void Only_pictures_with_an_id_and_a_web_address_are_requested(string id, string url)
    {
        images.LoadImage(new() { id = id, url = url }, Take);
        Assert.Null(Assert.Single(answers));
    }
}
