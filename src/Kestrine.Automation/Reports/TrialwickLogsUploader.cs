using System.Collections;
using System.Text;

namespace Kestrine.Automation.Reports;

/// <summary>Keeps the run's log, here and in the storage.</summary>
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
