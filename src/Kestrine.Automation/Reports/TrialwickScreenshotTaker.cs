using System.Collections;
using Quillon.UI.Console;

namespace Kestrine.Automation.Reports;

/// <summary>Each run begins without pictures.</summary>
public sealed class TrialwickScreenshotTaker
{
    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    int waiting;
    bool wasDrawing, hadConsole;

    public string ScreenshotDirectory => Path.Combine(defines.GetOutputDirectory(), "Screenshots");

    [Inject]
    void PostInjectInitialise()
    {
        try
        {
            if (Directory.Exists(ScreenshotDirectory)) Directory.Delete(ScreenshotDirectory, recursive: true);
        }
        // Somebody may be looking at one.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogWarning($"An earlier run's pictures stay: {e.Message}");
        }
    }

    /// <summary>Pictures that still wait for the end of their frame.</summary>
    public bool IsBusy => waiting > 0;

    /// <summary>
    /// Takes what this frame is going to show, which is drawn for it if nobody watches. Null where nothing can be drawn.
    /// </summary>
    /// <param name="filename">Without extension; it may name folders.</param>
    public TrialwickScreenshot? CaptureScreenshot(string filename)
    {
        if (Engine.Platform.Facts.GraphicsName == "") return null;
        var relative = filename + ".png";
        var path = Path.Combine(ScreenshotDirectory, relative);
        Routine.Start(Capture(path));
        return new(path, relative, defines.PublicResults == "" ? "Screenshots/" + relative : defines.GetTrialwickAwsResultsDownloadUrl(relative));
    }

    public IEnumerator UploadScreenshots()
    {
        if (defines.StorageProxy == "" || !Directory.Exists(ScreenshotDirectory)) yield break;
        foreach (var path in Directory.GetFiles(ScreenshotDirectory, "*.png", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            yield return uploader.UploadBytes(Path.GetRelativePath(ScreenshotDirectory, path).Replace('\\', '/'), File.ReadAllBytes(path));
    }

    IEnumerator Capture(string path)
    {
        if (waiting++ == 0) (wasDrawing, hadConsole) = (Drawing.IsOn, ZephConsole.HasKeyboard);
        Drawing.IsOn = true;
        // An error has opened it, over what the picture is for.
        if (hadConsole) ZephConsole.instance!.Visible = false;
        try
        {
            yield return WaitForDrawing.Instance;
            var picture = Drawing.CaptureScreen();
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.WriteAllBytes(path, picture.EncodePng());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                logger.LogWarning($"The picture {path} can't be kept: {e.Message}");
            }
            finally { picture.Destroy(); }
        }
        finally
        {
            if (--waiting == 0)
            {
                Drawing.IsOn = wasDrawing;
                if (hadConsole && ZephConsole.Exists) ZephConsole.instance!.Visible = true;
            }
        }
    }
}
