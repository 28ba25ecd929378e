/*
 * Writes the tests of a run as an XML report, with one suite for each feature. Clear puts a report
 * without tests in place, and UploadResults later replaces it and sends the same bytes to the
 * storage, if there is one. Both use Write, which goes down from the run through the suites to the
 * tests. For a failed test, the logged errors and the tree of steps are turned into a plain
 * explanation and a more detailed property.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using System.Xml;

namespace Kestrine.Automation.Reports;

/// <summary>Writes a run's results in JUnit's format, which most tools can read.</summary>
public sealed class TrialwickTestResultsUploader
{
    const string Filename = "results.xml";

    [Inject] readonly TrialwickDefines defines = null!;
    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickResultUploader uploader = null!;

    /// <summary>Overwrites an earlier run's results. Otherwise, they would be taken for this run's if it ends early.</summary>
    public void Clear()
    {
        // A failed write matters only if an old file is still there, so it isn't reported
        // otherwise.
        if (!defines.Write(Filename, Write([])) && File.Exists(Path.Combine(defines.GetOutputDirectory(), Filename)))
            logger.LogError($"{Filename} is an earlier run's, and can't be replaced");
    }

    public IEnumerator UploadResults(IReadOnlyList<TrialwickTest> tests)
    {
        // Rendered once, so that the local file and the uploaded one are the same.
        var bytes = Write(tests);
        defines.Write(Filename, bytes);
        if (defines.StorageProxy == "") yield break;
        yield return uploader.UploadBytes(Filename, bytes);
        logger.Log("Uploaded Results.xml to AWS");
    }

    byte[] Write(IReadOnlyList<TrialwickTest> tests)
    {
        using MemoryStream stream = new();
        using (var xml = XmlWriter.Create(stream, new() { Indent = true, OmitXmlDeclaration = true, Encoding = new UTF8Encoding(false) }))
        {
            xml.WriteStartElement("testsuites");
            xml.WriteAttributeString("name", "");
            WriteCounts(xml, tests);
            foreach (var suite in tests.GroupBy(static test => test.Scenario.FeaturePath)) WriteSuite(xml, [.. suite]);
            xml.WriteEndElement();
        }
        // The writer has to be disposed before this, as it may still hold text in its buffer until
        // then.
        return stream.ToArray();
    }

    /// <summary>
    /// The suite's name and file are taken from its first test. That one exists, since GroupBy
    /// makes no empty groups, and the others share its feature path.
    /// </summary>
    void WriteSuite(XmlWriter xml, TrialwickTest[] tests)
    {
        xml.WriteStartElement("testsuite");
        xml.WriteAttributeString("name", Clean(tests[0].Scenario.FeatureName));
        xml.WriteAttributeString("file", Clean(tests[0].Scenario.FeatureRelativePath));
        WriteCounts(xml, tests);
        foreach (var test in tests) WriteTest(xml, test);
        xml.WriteEndElement();
    }

    /// <summary>
    /// Writes attributes of the element that was just opened. Call it before any child is written,
    /// since XmlWriter accepts no attributes after content.
    /// </summary>
    static void WriteCounts(XmlWriter xml, IReadOnlyList<TrialwickTest> tests)
    {
        Write("tests", tests.Count);
        Write("failures", tests.Count(static test => test.State == TrialwickStepState.Failed));
        Write("errors", 0);
        Write("skipped", tests.Count(IsSkipped));
        Write("assertions", 0);
        WriteTime(xml, tests);

        void Write(string name, int count) => xml.WriteAttributeString(name, count.ToString(CultureInfo.InvariantCulture));
    }

    static void WriteTime(XmlWriter xml, IReadOnlyList<TrialwickTest> tests)
    {
        // Measures from the earliest start to the latest end, so pauses between tests count. Tests
        // from 0 to 4 and from 6 to 10 seconds give 10, not 8. Max and Min would throw without
        // tests, so that case gives zero.
        var time = tests.Count == 0 ? TimeSpan.Zero : tests.Max(static test => test.EndTime) - tests.Min(static test => test.StartTime);
        xml.WriteAttributeString("time", time.TotalSeconds.ToString("0.###", CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// Includes tests that never ran or didn't finish. Passed, failed and skipped tests therefore
    /// add up to the total.
    /// </summary>
    static bool IsSkipped(TrialwickTest test) => test.State is not (TrialwickStepState.Passed or TrialwickStepState.Failed);

    void WriteTest(XmlWriter xml, TrialwickTest test)
    {
        xml.WriteStartElement("testcase");
        xml.WriteAttributeString("name", Clean(test.Name));
        xml.WriteAttributeString("classname", Clean(test.Scenario.ScenarioPath));
        xml.WriteAttributeString("file", Clean(test.Scenario.FeatureRelativePath));
        xml.WriteAttributeString("line", test.Scenario.ScenarioFileLine.ToString(CultureInfo.InvariantCulture));
        xml.WriteAttributeString("assertions", "0");
        WriteTime(xml, [test]);
        if (test.State == TrialwickStepState.Failed) WriteOutcome("failure", "Test Failed", Explain(test));
        else if (IsSkipped(test)) WriteOutcome("waived", "Test was skipped");
        xml.WriteStartElement("properties");
        if (test.State == TrialwickStepState.Failed)
        {
            xml.WriteStartElement("property");
            xml.WriteAttributeString("name", "step[failure]");
            // CDATA keeps the markup that Summarise builds as literal text, instead of making it
            // elements of the report.
            xml.WriteCData(Clean(Summarise(test)));
            xml.WriteEndElement();
        }
        // Screenshots are listed whatever the test's outcome is.
        foreach (var screenshot in test.AttachedScreenshots)
        {
            xml.WriteStartElement("property");
            xml.WriteAttributeString("name", "attachment");
            xml.WriteAttributeString("value", Clean(screenshot.Url));
            xml.WriteEndElement();
        }
        xml.WriteEndElement();
        xml.WriteEndElement();

        void WriteOutcome(string element, string message, string text = "")
        {
            xml.WriteStartElement(element);
            xml.WriteAttributeString("message", message);
            if (text != "") xml.WriteString(Clean(text));
            xml.WriteEndElement();
        }
    }

    /// <summary>Describes the failed step and its errors, for tools that don't show the properties in the results file.</summary>
    string Explain(TrialwickTest test) => string.Join('\n', FindErrors(test).Take(1).Select(static error => error.RunningStep)
        .OfType<ITrialwickStep>().Select(Describe).Concat(FindErrors(test).Select(static error => error.ToString())));

    /// <summary>
    /// Keeps the log's order, so the first result is the earliest error.
    /// </summary>
    static IEnumerable<TrialwickLogger.LogData> FindErrors(TrialwickTest test) => test.Logs.Where(static entry => entry.IsError);

    /// <summary>Returns the failed steps, the innermost first. The cause may be elsewhere, in a callback's condition for example.</summary>
    static List<ITrialwickStep> FindFailed(TrialwickTest test)
    {
        List<ITrialwickStep> chain = [];
        ITrialwickStep?[] steps = [test.Setup, test.Scenario.Scenario];
        // Follows the first failed step on each level until none of the children has failed. If
        // the scenario calls A, A calls B, and B fails, the result is B, A, scenario. Inserting at
        // the front gives that order.
        while (steps.FirstOrDefault(HasFailed) is { } step)
        {
            chain.Insert(0, step);
            steps = step.GetChildren();
        }
        return chain;

        // A callback can fail after the scenario that registered it has passed. So even a passed scenario may contain a failed step.
        static bool HasFailed(ITrialwickStep? step) =>
            step != null && (step.State == TrialwickStepState.Failed || step.GetChildren().Any(HasFailed));
    }

    string Describe(ITrialwickStep step) => $"{step.ContextInfo}: {logger.ReadName(step).Trim()}";

    /// <summary>Returns which step failed, which steps had called it, and what was logged around it.</summary>
    string Summarise(TrialwickTest test)
    {
        // The first error names the failed step. If it has no running step, its message is used,
        // and if nothing was logged as an error, the test's name.
        var error = FindErrors(test).FirstOrDefault();
        var failed = error?.RunningStep is { } wrong ? Describe(wrong) + "\n" : error?.Log ?? test.Name;
        var callstack = string.Concat(FindFailed(test).Select(step => $"    {Describe(step)}<br />"));
        return Field("Failed Step", failed) + Field("Callstack", callstack)
            + Field("Logs", TrialwickLogUtils.GenerateHtml(test.Logs, breaksFirst: false)) + "\n" + new string(' ', 16);

        static string Field(string name, string value) =>
            $"\n{new string(' ', 20)}<test-step-subfield name=\"{name}\">\n{new string(' ', 24)}{value}\n"
            + $"{new string(' ', 20)}</test-step-subfield>";
    }

    /// <summary>Removes control characters. With a single one, no tool could read the XML file.</summary>
    static string Clean(string text)
    {
        // EnumerateRunes replaces half of a surrogate pair with U+FFFD, which XML allows, so only
        // the ranges below need a check. In a colour code such as ESC[31m, the escape character
        // goes and [31m stays.
        StringBuilder clean = new(text.Length);
        foreach (var rune in text.EnumerateRunes())
            if (rune.Value is '\t' or '\n' or '\r' or >= 0x20 and not (0xFFFE or 0xFFFF)) clean.Append(rune);
        return clean.ToString();
    }
}
