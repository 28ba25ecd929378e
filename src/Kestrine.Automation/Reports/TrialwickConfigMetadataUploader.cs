/*
 * Describes a run as JSON, from its config and the device, and passes it to the shared uploader.
 * The JSON is built as soon as UploadConfigMetadata is called, but it is sent only while the
 * returned coroutine runs.
 */
using System.Collections;
using System.Text.Json;

namespace Kestrine.Automation.Reports;

/// <summary>Uploads which configuration a run is about to play, and on which device.</summary>
public sealed class TrialwickConfigMetadataUploader
{
    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    /// <summary>
    /// The property names become the keys in the file as they stand, so renaming one changes the
    /// format.
    /// </summary>
    public IEnumerator UploadConfigMetadata(Guid testrunId, TrialwickTestrunConfig config) =>
        uploader.UploadBytes("metadata.json", JsonSerializer.SerializeToUtf8Bytes(new
        {
            name = config.Id, source = TrialwickDefines.GetTestmoSource(clientUpload: false),
            tags = (string[])[.. config.Tags, defines.ENVIRONMENT_ENDPOINT],
            fields = new[] { new { type = "html", name = "Device Info", value = defines.DescribeDevice(testrunId) } },
        }));
}
