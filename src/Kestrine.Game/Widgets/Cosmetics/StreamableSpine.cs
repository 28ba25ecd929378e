/*
 * Loads the atlas image, atlas text and JSON of an animation separately and draws them once the
 * last request has reported. StreamableEmoji turns a template into StreamableSpineData and hands
 * it to StreamableSpine, which counts the outstanding files in awaited. Each file callback stores
 * its result and calls OnFileLoaded; the last one draws, sets the state and then tells the caller.
 * Cleanup withdraws the requests and empties the graphic, and it runs before each new load and on
 * destruction.
 */
using System.Diagnostics.CodeAnalysis;
using Kestrine.Game.Delivery.Files;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Cosmetics;

/// <summary>The three files of an animation, with the names of the skin and the animation to show.</summary>
public sealed record StreamableSpineData(
    FileDetails? SpriteAtlasFileDetails, FileDetails? SpriteAtlasDataFileDetails, FileDetails? SpineJsonFileDetails, string SkinName,
    string AnimationName, string AtlasName, bool CompressTexture = true)
{
    /// <summary>Returns the data of an emoji's animation, or null if it has none.</summary>
    public static StreamableSpineData? Create(LiveOpsEmojiTemplate? emoji) =>
        emoji?.emojiSpineTemplate is { Skins: [var skin, ..] } spine
            ? new(spine.SpriteAtlas, spine.SpriteAtlasTxt, spine.Json, skin, emoji.animation, spine.idLabel) : null;
}

/// <summary>Shows an animation whose files are loaded on demand. Nothing is drawn until all are there.</summary>
public sealed class StreamableSpine : Component
{
    /// <summary>
    /// ErrorLoadingFiles covers a missing file as well as files that arrived but could not be
    /// parsed.
    /// </summary>
    public enum State { Unknown, Loading, ErrorLoadingFiles, Loaded }

    [Inject] readonly FileDetailsLoadingManager fileDetailsLoadingManager = null!;

    [Authored] SkeletonGraphic skeletonGraphic = null!;
    /// <summary>Replaces the graphic's own material.</summary>
    [Authored] Material? spineMaterial = null;
    [Authored] CanvasGroup? canvasGroup = null;

    StreamableSpineData? data;
    Action<StreamableSpine>? onComplete;
    Texture? spriteAtlas;
    TextAsset? spriteAtlasData, spineJson;
    int awaited;

    public State Current { get; private set; }
    public bool IsLoaded => Current == State.Loaded;

    /// <summary>
    /// True after a failure too, since it only says that no file is outstanding. The state check is
    /// needed because awaited is also 0 before the first load.
    /// </summary>
    public bool AreSpineFilesFinishedLoading() => Current != State.Unknown && awaited == 0;
    [MemberNotNullWhen(true, nameof(spriteAtlas), nameof(spriteAtlasData), nameof(spineJson))]
    public bool AreSpineFilesLoadedSuccessfully() => spriteAtlas != null && spriteAtlasData != null && spineJson != null;

    /// <summary>
    /// A load can finish before this runs if the object was inactive until then, so visibility
    /// follows the state instead of starting hidden.
    /// </summary>
    protected override void OnCreated() => SetVisible(IsLoaded);

    public void LoadStreamableSpine(StreamableSpineData? shown, Action<StreamableSpine> whenDone)
    {
        Cleanup();
        data = shown;
        onComplete = whenDone;
        Current = State.Loading;
        // Set to the full count before the first request, because a null file reports back
        // immediately. With null data, the three requests take awaited from 3 to 0 within this
        // method, and whenDone is called with ErrorLoadingFiles before it returns.
        awaited = 3;
        Request<Texture, Texture2DAssetFileDetailsLoaderSetup>(
            shown?.SpriteAtlasFileDetails, new() { CompressTexture = shown?.CompressTexture == true }, OnAtlasLoaded);
        Request<TextAsset, TextAssetFileDetailsLoaderSetup>(shown?.SpriteAtlasDataFileDetails, new(), OnAtlasDataLoaded);
        Request<TextAsset, TextAssetFileDetailsLoaderSetup>(shown?.SpineJsonFileDetails, new(), OnJsonLoaded);
    }

    /// <summary>Requests a file. Null counts as a failed load.</summary>
    void Request<T, U>(FileDetails? file, U setup, Action<FileDetailsLoader<T, U>?> onLoaded) where T : class where U : FileDetailsSetup
    {
        if (file == null) onLoaded(null);
        else fileDetailsLoadingManager.LoadFileDetails(file, setup, onLoaded);
    }

    void OnAtlasLoaded(FileDetailsLoader<Texture, Texture2DAssetFileDetailsLoaderSetup>? loader)
    {
        spriteAtlas = loader?.GetLoadedObject();
        // A texture can only come from a file named in the data, so data is not null here.
        if (spriteAtlas) spriteAtlas.Name = data!.AtlasName;
        OnFileLoaded();
    }

    void OnAtlasDataLoaded(FileDetailsLoader<TextAsset, TextAssetFileDetailsLoaderSetup>? loader)
    {
        spriteAtlasData = loader?.GetLoadedObject();
        OnFileLoaded();
    }

    void OnJsonLoaded(FileDetailsLoader<TextAsset, TextAssetFileDetailsLoaderSetup>? loader)
    {
        spineJson = loader?.GetLoadedObject();
        OnFileLoaded();
    }

    void OnFileLoaded()
    {
        awaited--;
        if (!AreSpineFilesFinishedLoading()) return;
        // The state is set before onComplete runs, because the callback reads IsLoaded to learn
        // the result.
        Current = Show() ? State.Loaded : State.ErrorLoadingFiles;
        SetVisible(IsLoaded);
        onComplete?.Invoke(this);
    }

    /// <summary>
    /// Returns false if a file is missing or its content is malformed. Only FormatException counts
    /// as malformed; other exceptions reach the caller.
    /// </summary>
    bool Show()
    {
        if (!AreSpineFilesLoadedSuccessfully()) return false;
        if (spineMaterial) skeletonGraphic.Material = spineMaterial;
        try
        {
            var (width, height) = spriteAtlas.FileSize;
            skeletonGraphic.Play(
                new(spineJson.Text, spriteAtlasData.Text, width, height), spriteAtlas, data!.SkinName, data.AnimationName);
            return true;
        }
        catch (FormatException e)
        {
            Logger.WarnCh("File", data!.SpineJsonFileDetails!.id, e.Message);
            return false;
        }
    }

    public void SetVisible(bool visible)
    {
        // Hides through transparency, so the object stays active. Without a canvas group this has
        // no effect.
        if (canvasGroup) canvasGroup.Alpha = visible ? 1 : 0;
    }

    public void Cleanup()
    {
        // Kept in a local because the fields are cleared first, while the file details are still
        // needed below to withdraw the requests.
        var shown = data;
        data = null;
        onComplete = null;
        Current = State.Unknown;
        spriteAtlas = null;
        spriteAtlasData = null;
        spineJson = null;
        SetVisible(false);

        // Without data no file was requested, so there is nothing to withdraw.
        if (shown == null) return;
        // The graphic stops using the texture before interest in its file is withdrawn. It may
        // itself be gone when this runs from OnDestroyed.
        if (skeletonGraphic) skeletonGraphic.Play(null, null);
        fileDetailsLoadingManager.RemoveInterestInFileDetails<Texture, Texture2DAssetFileDetailsLoaderSetup>(
            shown.SpriteAtlasFileDetails, OnAtlasLoaded);
        fileDetailsLoadingManager.RemoveInterestInFileDetails<TextAsset, TextAssetFileDetailsLoaderSetup>(
            shown.SpriteAtlasDataFileDetails, OnAtlasDataLoaded);
        fileDetailsLoadingManager.RemoveInterestInFileDetails<TextAsset, TextAssetFileDetailsLoaderSetup>(
            shown.SpineJsonFileDetails, OnJsonLoaded);
    }

    protected override void OnDestroyed() => Cleanup();
}

/// <summary>An emoji whose animation files are downloaded.</summary>
public sealed class StreamableEmoji : UIElement
{
    public enum State { Unknown, Loading, Error, Loaded }

    [Authored] StreamableSpine? streamableSpine = null;

    public LiveOpsEmojiTemplate? LiveOpsEmojiTemplate { get; private set; }
    public State Current { get; private set; }

    public void SetState(State state) => Current = state;

    public void Setup(LiveOpsEmojiTemplate? template)
    {
        LiveOpsEmojiTemplate = template;
        // Set before loading starts, since the callback may run during LoadStreamableSpine.
        // Setting Loading afterwards would overwrite its result, for example the Error of a
        // template without an animation.
        SetState(streamableSpine ? State.Loading : State.Error);
        if (!streamableSpine) return;
        streamableSpine.LoadStreamableSpine(
            StreamableSpineData.Create(template), spine => SetState(spine.IsLoaded ? State.Loaded : State.Error));
    }
}
