using System.Collections;
using System.Globalization;

namespace Kestrine.Game.App;

/// <summary>A text that goes with a report, in a file of this name.</summary>
public readonly record struct FileData(string dataId, string data);

public sealed class Report
{
    public string body = "See attachments for bug report!";
    public FileData[] fileData = [];
}

/// <summary>Gathers what a tester wants to pass on. A desktop has no sheet to share it with, so the log says where it lies.</summary>
public static class BugReport
{
    public static string Folder => Path.Combine(Engine.Platform.DataFolder, "BugReport");

    public static IEnumerator Prepare(Report report)
    {
        var folder = Path.Combine(Folder, DateTime.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture));
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("BugReport couldn't create path: " + folder + " due to exception: " + e.Message);
            yield break;
        }
        foreach (var file in report.fileData) WriteFileData(folder, file);
        Logger.Info("BugReport prepared. " + report.body + " " + folder);
    }

    static void WriteFileData(string folder, FileData file)
    {
        var path = Path.Combine(folder, file.dataId + ".txt");
        try
        {
            File.WriteAllText(path, file.data);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn("Couldn't write file: " + path + ", exception: " + e.Message);
        }
    }
}
