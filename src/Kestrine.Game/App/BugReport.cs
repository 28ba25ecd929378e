using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using Vantor.Graphics;

namespace Kestrine.Game.App;

/// <summary>A text that goes with a report, in a file of this name.</summary>
public readonly record struct FileData(string dataId, string data);

public sealed class Report
{
    public string body = "See attachments for bug report!";
    public FileData[] fileData = [];
    /// <summary>What is on the screen now.</summary>
    public bool takeScreenshot;
    /// <summary>What the machine and its screen are.</summary>
    public bool includeDeviceInfo;

    /// <summary>Where it lies once it is prepared.</summary>
    public string? Folder { get; internal set; }

    /// <summary>A desktop has no sheet to share things with, so it shows the files.</summary>
    public bool Share() => Folder is { } folder && Engine.Platform.OpenFolder(folder);
}

/// <summary>Gathers what a player or a tester wants to pass on.</summary>
public static class BugReport
{
    /// <summary>Whoever reports something passes it on at once.</summary>
    const int MostKept = 5;

    public static string Folder => Path.Combine(Engine.Platform.DataFolder, "BugReport");

    public static IEnumerator Prepare(Report report)
    {
        var folder = Path.Combine(Folder, DateTime.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture));
        try
        {
            Directory.CreateDirectory(folder);
            DeleteOldReports();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("BugReport couldn't create path: " + folder + " due to exception: " + e.Message);
            yield break;
        }
        var files = report.includeDeviceInfo
            ? [.. report.fileData, new("SystemInfo", DumpProperties("SystemInfo", Engine.Platform.Facts))] : report.fileData;
        // Without one of them it is still a report.
        if (files.Count(file => WriteFileData(folder, file)) == 0) yield break;
        if (report.takeScreenshot)
        {
            yield return WaitForDrawing.Instance;
            TakeScreenshot(Path.Combine(folder, "screenshot.png"));
        }
        report.Folder = folder;
        Logger.Info("BugReport prepared. " + report.body + " " + folder);
    }

    static void DeleteOldReports()
    {
        // Their names are times.
        foreach (var old in Directory.GetDirectories(Folder).OrderDescending(StringComparer.Ordinal).Skip(MostKept))
            Directory.Delete(old, recursive: true);
    }

    static void TakeScreenshot(string path)
    {
        var picture = Drawing.CaptureScreen();
        try { File.WriteAllBytes(path, picture.EncodePng()); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("Couldn't write file: " + path + ", exception: " + e.Message);
        }
        finally { picture.Destroy(); }
    }

    static string DumpProperties(string infoName, IDeviceFacts facts)
    {
        StringBuilder dump = new();
        dump.AppendLine(infoName).AppendLine();
        foreach (var property in typeof(IDeviceFacts).GetProperties(BindingFlags.Public | BindingFlags.Instance))
            dump.AppendLine(CultureInfo.InvariantCulture, $"{property.Name} : {property.GetValue(facts)}");
        return dump.AppendLine(
            CultureInfo.InvariantCulture, $"Screen : {Display.Width} x {Display.Height}, {Engine.Platform.RefreshRate} Hz").ToString();
    }

    /// <summary>Its path holds the name that the player logs in with.</summary>
    static string WithoutHome(string text)
    {
        var home = Path.TrimEndingDirectorySeparator(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile));
        return home.Length > 1 ? text.Replace(home, "~", StringComparison.OrdinalIgnoreCase) : text;
    }

    static bool WriteFileData(string folder, FileData file)
    {
        var path = Path.Combine(folder, file.dataId + ".txt");
        try
        {
            File.WriteAllText(path, WithoutHome(file.data));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("Couldn't write file: " + path + ", exception: " + e.Message);
            return false;
        }
    }
}
