using System.Collections;
using System.Text;

namespace Kestrine.Automation.Reports;

/// <summary>Keeps the run's log, here and in the storage.</summary>
public sealed class TrialwickLogsUploader
{
    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    public IEnumerator UploadLogs(TrialwickLogger logger)
    {
        var text = string.Join(TrialwickDefines.NewLine, logger.GetLogs().Select(TrialwickLogUtils.GenerateLogfileLog));
        var bytes = Encoding.UTF8.GetBytes(text);
        defines.Write("logs.txt", bytes);
        return uploader.UploadBytes("logs.txt", bytes);
    }
}
