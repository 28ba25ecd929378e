using System.Collections;
using System.Text;

namespace Kestrine.Automation.Reports;

/// <summary>Keeps the run's log, here and in the storage.</summary>
public sealed class TrialwickLogsUploader
{
    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    public void Keep(TrialwickLogger logger) => defines.Write("logs.txt", GetBytes(logger));
    public IEnumerator UploadLogs(TrialwickLogger logger) => uploader.UploadBytes("logs.txt", GetBytes(logger));

    static byte[] GetBytes(TrialwickLogger logger) =>
        Encoding.UTF8.GetBytes(string.Join(TrialwickDefines.NewLine, logger.GetLogs().Select(TrialwickLogUtils.GenerateLogfileLog)));
}
