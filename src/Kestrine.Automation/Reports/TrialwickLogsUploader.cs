/*
 * Turns the log's entries into lines of UTF-8 text, writes them to a local file and returns the
 * same bytes for the upload. UploadLogs calls Keep at once, so the local file doesn't depend on
 * the returned coroutine.
 */
using System.Collections;
using System.Text;

namespace Kestrine.Automation.Reports;

/// <summary>Saves the run's log on this machine, and uploads it to the storage.</summary>
public sealed class TrialwickLogsUploader
{
    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    public IEnumerator UploadLogs(TrialwickLogger logger) => uploader.UploadBytes("logs.txt", Keep(logger));

    public byte[] Keep(TrialwickLogger logger)
    {
        var bytes = Encoding.UTF8.GetBytes(
            string.Join(TrialwickDefines.NewLine, logger.GetLogs().Select(TrialwickLogUtils.GenerateLogfileLog)));
        defines.Write("logs.txt", bytes);
        return bytes;
    }
}
