using System.Collections;
using System.Text;
using Quillon.UI.Console;

namespace Kestrine.Workshop.Console;

/// <summary>Sends the log by mail. It is too long for a mailto link, so it is saved as a file, and the mail names the folder.</summary>
public sealed class ZephCEmail : Component
{
    const string SendPath = "Email", SetPath = "dev/Set Email", SavedEmailKey = "Zeph_Last_Email";

    string textEntered = "";

    /// <summary>The recipient's address, unless the user has entered another one.</summary>
    public string To { get; set; } = "";
    public string Subject { get; set; } = "Console Log";
    public Func<LogEntry, string> Formatter { get; set; } = DefaultFormatter;
    public Func<string, string>? PostFormatter { get; set; }
    /// <summary>Whether the mailed log begins with the newest entry.</summary>
    public bool Inverted { get; set; }

    /// <summary>Adds mailing to the console. Returns null if there is no console.</summary>
    /// <param name="to">The recipient's address. If it is empty, the present one is kept. The same applies to the subject.</param>
    public static ZephCEmail? RegisterToConsole(string to, string subject)
    {
        if (!ZephConsole.Exists) return null;
        var email = ZephConsole.instance!.RegisterPlugin<ZephCEmail>();
        if (to != "") email.To = to;
        if (subject != "") email.Subject = subject;
        return email;
    }

    public static string GetSavedEmail() => Prefs.GetString(SavedEmailKey);
    public static void SetEmail(string address) => Prefs.SetString(SavedEmailKey, address);

    protected override void OnCreated()
    {
        ZephConsole.AddMenu(SendPath, SendEmail);
        ZephConsole.AddMenu(SetPath, AskForEmail);
    }

    protected override void OnDestroyed()
    {
        ZephConsole.RemoveMenu(SendPath);
        ZephConsole.RemoveMenu(SetPath);
    }

    public void SendEmail() => Routine.Start(Send());

    IEnumerator Send()
    {
        Report report = new() { subject = Subject, includeDeviceInfo = true, fileData = [new("Console", CollectLog())] };
        yield return BugReport.Prepare(report);
        if (report.Folder is not { } folder) yield break;
        report.Share();
        var to = GetSavedEmail() is { Length: > 0 } saved ? saved : To;
        Engine.Platform.OpenAddress($"mailto:{to}?{URLPart("subject=", Subject)}{URLPart("&body=", Finish("The log is in " + folder))}");
        Logger.Info("The log is in " + folder);
    }

    public string CollectLog()
    {
        List<int> indices = [];
        Logger.Ring.Find(static _ => true, indices);
        if (Inverted) indices.Reverse();
        StringBuilder text = new();
        LogEntry entry = default;
        foreach (var index in indices)
            if (Logger.Ring.TryRead(index, ref entry)) text.Append(Formatter(entry));
        return Finish(text.ToString());
    }

    string Finish(string text) => PostFormatter?.Invoke(text) ?? text;

    public static string DefaultFormatter(LogEntry entry) =>
        $"{entry.timestamp:HH:mm:ss.fff} - {entry.channel} {entry.level} {entry.message}\n";

    public static string URLPart(string prefix, string body) => body == "" ? "" : prefix + Uri.EscapeDataString(body);

    void AskForEmail()
    {
        textEntered = GetSavedEmail();
        ZephConsole.instance!.Focus(DrawAddress);
    }

    void DrawAddress(ImmediateGui gui)
    {
        gui.Label("Enter Email Address", Color.White);
        textEntered = gui.Field(textEntered);
        gui.Row(2);
        var cancels = gui.Button(" Cancel ", Color.White);
        var accepts = gui.Button(" Ok ", Color.White);
        if (accepts) SetEmail(textEntered);
        if (cancels || accepts) ZephConsole.instance!.Defocus();
    }
}
