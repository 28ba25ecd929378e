using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;

namespace Kestrine.Game.App;

/// <summary>A text that is added to a bug report, as a file.</summary>
/// <param name="dataId">The file's name without its extension.</param>
public readonly record struct FileData(string dataId, string data);

public sealed class Report
{
    public string subject = "Bug Report for: Kestrine";
    public string body = "See attachments for bug report!";
    public FileData[] fileData = [];
    public bool takeScreenshot;
    /// <summary>Whether to include the game's version and environment.</summary>
    public bool includeAppInfo;
    /// <summary>Whether to include a description of the machine and its screen.</summary>
    public bool includeDeviceInfo;

    /// <summary>The report's folder. Null until the report is prepared.</summary>
    public string? Folder { get; internal set; }

    /// <summary>Opens the report's folder, since a desktop has no dialog for sharing.</summary>
    public bool Share() => Folder is { } folder && Engine.Platform.OpenFolder(folder);
}

/// <summary>Collects the files for a player's or a tester's bug report.</summary>
public static class BugReport
{
    /// <summary>The number of reports that are kept. Older ones were sent long ago.</summary>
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

        // Each part is optional: a screenshot alone is a report, too.
        var count = 0;
        if (report.takeScreenshot)
        {
            yield return WaitForDrawing.Instance;
            if (TakeScreenshot(Path.Combine(folder, "screenshot.png"))) count++;
        }
        if (report.includeAppInfo) count += WriteFileData(folder, new("AppInfo", DescribeApp())) ? 1 : 0;
        if (report.includeDeviceInfo)
        {
            count += WriteFileData(folder, new("SystemInfo", DumpProperties("SystemInfo", Engine.Platform.Facts))) ? 1 : 0;
            count += WriteFileData(folder, new("ScreenInfo", DescribeScreen())) ? 1 : 0;
        }
        count += report.fileData.Count(file => WriteFileData(folder, file));
        if (count == 0) yield break;

        // Tells the recipient what the report is about.
        WriteFileData(folder, new("Report", report.subject + "\n\n" + report.body + "\n"));
        report.Folder = folder;
        Logger.Info($"BugReport prepared. {report.subject}: {folder}");
    }

    static void DeleteOldReports()
    {
        // The folders are named by their time, so this order keeps the newest.
        foreach (var old in Directory.GetDirectories(Folder).OrderDescending(StringComparer.Ordinal).Skip(MostKept))
            try { Directory.Delete(old, recursive: true); }
            // A file may still be open in another program. The new report matters more.
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Logger.Warn($"BugReport couldn't delete {old}: {e.Message}");
            }
    }

    static bool TakeScreenshot(string path)
    {
        var picture = Drawing.CaptureScreen();
        try { return ScreenshotHelper.SaveTextureToPNG(picture, path); }
        finally { picture.Destroy(); }
    }

    static string DumpProperties(string infoName, IDeviceFacts facts)
    {
        StringBuilder dump = new();
        dump.AppendLine(infoName).AppendLine();
        foreach (var property in typeof(IDeviceFacts).GetProperties(BindingFlags.Public | BindingFlags.Instance))
            dump.AppendLine(CultureInfo.InvariantCulture, $"{property.Name} : {property.GetValue(facts)}");
        return dump.ToString();
    }

    static string DescribeApp() => string.Create(
        CultureInfo.InvariantCulture, $"AppInfo\n\nVersion : {AppConfig.AppVersion}\nEnvironment : {AppConfig.EndPointName}\n");

    static string DescribeScreen() => string.Create(CultureInfo.InvariantCulture,
        $"ScreenInfo\n\nSize : {Display.Width} x {Display.Height}\nRefreshRate : {Engine.Platform.RefreshRate}\n");

    /// <summary>Replaces the home folder's path, since it contains the player's login name.</summary>
    static string WithoutHomeFolder(string text)
    {
        var home = Path.TrimEndingDirectorySeparator(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile));
        return home.Length > 1 ? text.Replace(home, "~", StringComparison.OrdinalIgnoreCase) : text;
    }

    /// <summary>Writes a text to a file, unless the text or its name is empty. Returns whether the file was written.</summary>
    static bool WriteFileData(string folder, FileData file)
    {
        if (string.IsNullOrEmpty(file.dataId) || string.IsNullOrEmpty(file.data))
        {
            Logger.Warn("BugReport couldn't write data id: " + file.dataId + ", continuing without it");
            return false;
        }

        var path = Path.Combine(folder, file.dataId + ".txt");
        try
        {
            File.WriteAllText(path, WithoutHomeFolder(file.data));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("Couldn't write file: " + path + ", exception: " + e.Message);
            return false;
        }
    }
}
