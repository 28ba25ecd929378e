using System.Collections;
using Quillon.UI.Console;

namespace Kestrine.Automation.Reports;

/// <summary>Saves a run's screenshots. An earlier run's are deleted first.</summary>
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
        // A screenshot may still be open in another program.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogWarning($"An earlier run's pictures stay: {e.Message}");
        }
    }

    /// <summary>Whether any screenshots still wait for the end of their frame.</summary>
    public bool IsBusy => waiting > 0;

    /// <summary>Takes a screenshot of this frame, which is drawn even if drawing is off. Null if the platform can't draw.</summary>
    /// <param name="filename">Without extension; it may name folders.</param>
    public TrialwickScreenshot? CaptureScreenshot(string filename)
    {
        if (Engine.Platform.Facts.GraphicsName == "") return null;
        var relative = filename + ".png";
        var path = Path.Combine(ScreenshotDirectory, relative);
        Routine.Start(Capture(path));
        var url = defines.PublicResults == "" ? "Screenshots/" + relative : defines.GetTrialwickAwsResultsDownloadUrl(relative);
        return new(path, relative, url);
    }

    public IEnumerator UploadScreenshots()
    {
        if (defines.StorageProxy == "" || !Directory.Exists(ScreenshotDirectory)) yield break;
        foreach (var path in Directory.GetFiles(ScreenshotDirectory, "*.png", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            yield return uploader.UploadBytes(Path.GetRelativePath(ScreenshotDirectory, path).Replace('\\', '/'), File.ReadAllBytes(path));
    }

    IEnumerator Capture(string path)
    {
        if (waiting == 0)
        {
            wasDrawing = Drawing.IsOn;
            hadConsole = ZephConsole.HasKeyboard;
        }
        waiting++;
        Drawing.IsOn = true;
        // An error has opened the console, which would cover the game.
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
            waiting--;
            if (waiting == 0)
            {
                Drawing.IsOn = wasDrawing;
                if (hadConsole && ZephConsole.Exists) ZephConsole.instance!.Visible = true;
            }
        }
    }
}
