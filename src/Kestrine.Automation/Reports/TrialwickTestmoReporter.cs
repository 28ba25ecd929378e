using System.Collections;
using System.Globalization;
using System.Text.Json;
using Kestrine.Online;

namespace Kestrine.Automation.Reports;

/// <summary>
/// Reports each test to the test-management service as soon as the test is over. Without the service's address nothing is sent.
/// </summary>
public sealed class TrialwickTestmoReporter
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickSession session = null!;
    [Inject] readonly TrialwickDefines trialwickDefines = null!;

    string testmoApiToken = "";
    int runId, threadId;
    WebAnswer answer;

    [Inject]
    void PostInjectInitialise() => testmoApiToken = trialwickDefines.TESTMO_TOKEN;

    public void SetApiToken(string token) => testmoApiToken = token;

    /// <param name="config">Null when tests were chosen without one.</param>
    public IEnumerator Start(TrialwickTestrunConfig? config)
    {
        if (trialwickDefines.TestmoUrl == "") yield break;
        yield return StartRun(config);
        yield return StartThread();
    }

    public IEnumerator Stop()
    {
        if (trialwickDefines.TestmoUrl == "") yield break;
        yield return StopThread();
        yield return StopRun();
    }

    IEnumerator StartRun(TrialwickTestrunConfig? config)
    {
        yield return new WaitSeconds(3);
        logger.Log("Starting Testmo Run");

        string[] tags = [trialwickDefines.ENVIRONMENT_ENDPOINT, .. config?.Tags ?? []];
        var name = config?.Id ?? "Trialwick Test";
        yield return Post($"projects/{trialwickDefines.TESTMO_PROJECT_ID}/automation/runs", new
        {
            tags, source = TrialwickDefines.GetTestmoSource(clientUpload: true), name,
            fields = new[]
            {
                Field("Device Info",
                    $"{trialwickDefines.DescribeDevice(session.SessionId)}<br>Environment = {trialwickDefines.ENVIRONMENT_ENDPOINT}"),
                Field("Run Info", $"Config = {name}<br>Tags = {string.Join(", ", tags)}"),
            },
        });

        if (answer.IsOk)
        {
            runId = ReadId();
            logger.Log($"Testmo Run Started [{runId}]");
        }
        else logger.LogError("Unable to start Testmo run: " + (answer.Body.Length > 0 ? ReadBody() : Error));
    }

    IEnumerator StartThread()
    {
        logger.Log("Starting Testmo thread");
        yield return Post($"automation/runs/{runId}/threads");
        if (answer.IsOk)
        {
            threadId = ReadId();
            logger.Log($"Testmo Thread Started [{threadId}]");
        }
        else logger.LogError("Unable to start Testmo thread: " + Error);
    }

    /// <param name="key">Identifies the test, so that the service recognises it in later runs.</param>
    public IEnumerator ReportTest(string key, string folder, TrialwickTest test)
    {
        if (trialwickDefines.TestmoUrl == "") yield break;

        logger.Log("Reporting Test to Testmo: " + key);
        yield return Post($"automation/runs/threads/{threadId}/append", new
        {
            tests = new[]
            {
                new
                {
                    key = GetKey(key), name = test.Name.ToLowerInvariant(),
                    status = test.State switch
                    {
                        TrialwickStepState.Failed => "failed",
                        TrialwickStepState.Passed => "passed",
                        _ => "waived",
                    },
                    folder = folder.ToLowerInvariant(),
                    fields = new[] { Field("Logs", TrialwickLogUtils.GenerateHtml(test.Logs, breaksFirst: true)) },
                },
            },
        });

        if (answer.IsOk) logger.Log("Test reported to Testmo successfully");
        else logger.LogWarning($"Unable to report test to Testmo: {test.Name}\nError - {Error}");
    }

    IEnumerator StopThread()
    {
        yield return new WaitSeconds(3);
        logger.Log($"Stopping Testmo Thread [{threadId}]");
        yield return Post($"automation/runs/threads/{threadId}/complete");
        logger.Log(answer.IsOk ? "Testmo thread stopped successfully" : $"Failed to stop Testmo thread [{threadId}]: {Error}");
    }

    IEnumerator StopRun()
    {
        logger.Log($"Stopping Testmo Run [{runId}]");
        yield return Post($"automation/runs/{runId}/complete");
        logger.Log(answer.IsOk ? "Testmo run stopped successfully" : $"Failed to stop Testmo run [{runId}]: {Error}");
    }

    IEnumerator Post(string path, object? body = null)
    {
        var sending = Web.Send(HttpMethod.Post, trialwickDefines.TestmoUrl + path, Patience,
            body == null ? [] : JsonSerializer.SerializeToUtf8Bytes(body), "application/json", "Bearer " + testmoApiToken);
        yield return sending;
        answer = sending.Result;
    }

    static object Field(string name, string value) => new { type = 3, name, value };

    string Error => TrialwickResultUploader.Describe(answer);
    string ReadBody() => System.Text.Encoding.UTF8.GetString(answer.Body);

    /// <summary>
    /// Returns the id in the service's answer, or 0 if there is none. The following requests then fail, but the tests go on.
    /// </summary>
    int ReadId()
    {
        try
        {
            using var json = JsonDocument.Parse(answer.Body);
            return json.RootElement.ValueKind == JsonValueKind.Object && json.RootElement.TryGetProperty("id", out var id)
                && id.ValueKind == JsonValueKind.Number && id.TryGetInt32(out var number) ? number : 0;
        }
        catch (JsonException) { return 0; }
    }

    /// <summary>Returns a hash that is the same on every machine, since the service stores the test's history under it.</summary>
    public static string GetKey(string text)
    {
        int a = 5381, b = 5381;
        unchecked
        {
            for (var i = 0; i < text.Length && text[i] != 0; i += 2)
            {
                a = a * 33 ^ text[i];
                if (i + 1 == text.Length || text[i + 1] == 0) break;
                b = b * 33 ^ text[i + 1];
            }
            var hash = a + b * 1566083941;
            return (hash == int.MinValue ? hash : Math.Abs(hash)).ToString(CultureInfo.InvariantCulture);
        }
    }
}
