/*
 * Reads how Android ended the previous process, logs messages from Java code, and polls a Java
 * supervisor for reports that the game didn't respond. The Java classes are looked up by name
 * through PlatformBridge, and where one is missing, the entry points that start from it do nothing
 * or return null. GetAppExitReason fills an AndroidAppExitReason, which IsErrorReason can then
 * judge. StartAnrSupervisor creates the AndroidAnrWatcher component and starts the supervisor;
 * from then on OnUpdate passes its reports to the callback.
 */
using System.Globalization;
using Kestrine.Online.Bridge;

namespace Kestrine.Game.App;

/// <summary>Why Android ended the game's process. The numbers are Android's own.</summary>
public enum AndroidAppExitReasonType
{
    /// <summary>
    /// The values count up from 0 in this order, so REASON_CRASH is 4, REASON_ANR is 6 and
    /// REASON_FREEZER is 14. GetAppExitReason casts Android's number straight to this type, so an
    /// entry inserted in the middle would give a wrong name to those after it.
    /// </summary>
    REASON_UNKNOWN, REASON_EXIT_SELF, REASON_SIGNALED, REASON_LOW_MEMORY, REASON_CRASH, REASON_CRASH_NATIVE, REASON_ANR,
    REASON_INITIALIZATION_FAILURE, REASON_PERMISSION_CHANGE, REASON_EXCESSIVE_RESOURCE_USAGE, REASON_USER_REQUESTED, REASON_USER_STOPPED,
    REASON_DEPENDENCY_DIED, REASON_OTHER, REASON_FREEZER,
}

/// <summary>How important the system considered the game's process when it ended.</summary>
public enum AndroidAppExitImportance
{
    /// <summary>
    /// These numbers are cast from GetImportance, so they must stay as they are. A number that
    /// isn't listed is kept, and ToString prints it as digits.
    /// </summary>
    IMPORTANCE_FOREGROUND = 100,
    IMPORTANCE_FOREGROUND_SERVICE = 125,
    IMPORTANCE_TOP_SLEEPING_PRE_28 = 150,
    IMPORTANCE_VISIBLE = 200,
    IMPORTANCE_PERCEPTIBLE_PRE_26 = 130,
    IMPORTANCE_PERCEPTIBLE = 230,
    IMPORTANCE_CANT_SAVE_STATE_PRE_26 = 170,
    IMPORTANCE_SERVICE = 300,
    IMPORTANCE_TOP_SLEEPING = 325,
    IMPORTANCE_CANT_SAVE_STATE = 350,
    IMPORTANCE_CACHED = 400,
    IMPORTANCE_EMPTY = 500,
    IMPORTANCE_GONE = 1000,
}

/// <summary>How the previous run of the game ended.</summary>
public sealed class AndroidAppExitReason
{
    public AndroidAppExitReasonType ReasonCode { get; internal set; }
    public string ReasonReadable { get; internal set; } = "";
    public string Details { get; internal set; } = "";
    public string Process { get; internal set; } = "";
    public AndroidAppExitImportance Importance { get; internal set; }
    public int Status { get; internal set; }
    /// <summary>Milliseconds since 1970.</summary>
    public long TimeStamp { get; internal set; }

    /// <summary>
    /// Returns a time in UTC. For example, 86400000 gives midnight on 2 January 1970.
    /// </summary>
    public static DateTime JavaTimeStampToDateTime(long ms) => DateTime.UnixEpoch.AddMilliseconds(ms);

    public override string ToString()
    {
        var time = JavaTimeStampToDateTime(TimeStamp);
        // The date and time are in UTC but in the format of the current culture, so this text is
        // for reading and not for parsing.
        return string.Join('\n',
            "Android Application Exit Reason:", $"Reason Code: {ReasonCode}", $"Reason Readable: {ReasonReadable}", $"Process: {Process}",
            $"Importance: {Importance}", $"Status: {Status}", $"TimeStamp: {time.ToShortDateString()} - {time.ToLongTimeString()}",
            $"Details: {Details}");
    }
}

/// <summary>Reads what Android has recorded about the end of the previous run.</summary>
public static class AndroidVitals
{
    public const string LogChannel = "AndroidVitals";
    const string Package = "vav.odozizedozez.utils.";

    static bool hasCheckedThisSession;
    static IPlatformObject? messageHandler;

    static IPlatformObject? Messages => PlatformBridge.FindClass(Package + "AnrUtils");

    /// <summary>Returns how the last run ended. Null if that is unknown, and after the first call.</summary>
    public static AndroidAppExitReason? GetAppExitReason()
    {
        if (hasCheckedThisSession || PlatformBridge.FindClass(Package + "CheckApplicationExitReason") is not { } checks) return null;
        // Set only when the Java class was found, and before it is asked, so an answer of null
        // isn't asked for a second time.
        hasCheckedThisSession = true;
        Logger.LogCh(LogChannel, "Checking for app exit reason");
        if (checks.Call<IPlatformObject>("GetExitReason") is not { } told) return null;
        AndroidAppExitReason reason = new();
        // Codes and texts are read in two groups, so a failure in one doesn't stop the other. A
        // failure skips the rest of its group: if GetProcess throws, Details is kept, while Status
        // and TimeStamp stay 0. If GetReasonCode throws, the reason stays REASON_UNKNOWN.
        Read("Failed to parse android app exit enum", () =>
        {
            reason.ReasonCode = (AndroidAppExitReasonType)told.Call<int>("GetReasonCode");
            reason.Importance = (AndroidAppExitImportance)told.Call<int>("GetImportance");
        });
        Read("Failed to parse android app exit reason", () =>
        {
            reason.Details = told.Call<string>("GetDetails") ?? "";
            reason.Process = told.Call<string>("GetProcess") ?? "";
            reason.ReasonReadable = told.Call<string>("GetReasonReadable") ?? "";
            reason.Status = told.Call<int>("GetStatus");
            reason.TimeStamp = told.Call<long>("GetTimeStamp");
        });
        return reason;

        // If a value can't be read, those before it are still reported.
        static void Read(string complaint, Action read)
        {
            try { read(); }
            catch (Exception e) { Logger.WarnCh(LogChannel, complaint, e.Message); }
        }
    }

    /// <summary>
    /// Null gives false, since it matches none of these values. REASON_LOW_MEMORY and
    /// REASON_SIGNALED don't count as errors. AppCrashDetection doesn't use this set: it reports
    /// only the two crash reasons and REASON_ANR.
    /// </summary>
    public static bool IsErrorReason(AndroidAppExitReason? reason) => reason?.ReasonCode
        is AndroidAppExitReasonType.REASON_CRASH or AndroidAppExitReasonType.REASON_CRASH_NATIVE or AndroidAppExitReasonType.REASON_ANR
        or AndroidAppExitReasonType.REASON_INITIALIZATION_FAILURE or AndroidAppExitReasonType.REASON_EXCESSIVE_RESOURCE_USAGE;

    // Messages from the game's Java code

    public static void CreateJavaToVantorCallbackClass()
    {
        // Repeated calls reuse the same listener until DestroyJavaToVantorCallbackClass clears it.
        // Calls other than handleMessage are answered with null and not logged.
        messageHandler ??= new PlatformListener(static (method, arguments) =>
        {
            if (method == "handleMessage")
                Logger.LogCh(LogChannel, string.Create(CultureInfo.InvariantCulture, $"Handling message: {arguments[0]} - {arguments[1]}"));
            return null;
        });
        Messages?.Call("create");
        Messages?.Call("setListener", messageHandler);
    }

    public static void DestroyJavaToVantorCallbackClass() => messageHandler = null;

    public static void CallJavaToVantorCallbackClass(int code, string message) => Messages?.Call("callListener", code, message);
}

/// <summary>Reports when the game didn't respond to Android for a while.</summary>
public sealed class AndroidAnrWatcher : Component
{
    /// <summary>Default arguments for the native ANRSupervisor class, which defines their units.</summary>
    const int UsualTimeout = 3, UsualPollInterval = 5;

    static AndroidAnrWatcher? instance;

    Action<string>? onReport;

    static IPlatformObject? Supervisor => PlatformBridge.FindClass("ANRSupervisor");

    public static void StartAnrSupervisor(Action<string> callback, int timeout = UsualTimeout, int pollInterval = UsualPollInterval)
    {
        // OnUpdate needs the Java class, so the component is created only after the class has been
        // found.
        if (Supervisor is not { } supervisor) return;
        Initialise(callback);
        // The Java method takes the poll interval first, the reverse of this method's parameters.
        // Both are plain ints, so the compiler wouldn't notice a swap.
        supervisor.Call("create", pollInterval, timeout);
        supervisor.Call("start");
    }

    public static void StopAnrSupervisor()
    {
        Supervisor?.Call("stop");
        DestroyInstance();
    }

    /// <summary>Creates the only instance. A new callback replaces the last one.</summary>
    public static void Initialise(Action<string> callback)
    {
        if (!instance) instance = new SceneObject(nameof(AndroidAnrWatcher)) { Persistent = true }.Add<AndroidAnrWatcher>();
        instance.onReport = callback;
    }

    public static void DestroyInstance()
    {
        if (instance) instance.Object.Destroy();
        // Cleared so that the next Initialise creates a new component.
        instance = null;
    }

    protected override void OnUpdate()
    {
        // Asks once in each update. A null or empty report means there is nothing to pass on.
        if (Supervisor.Call<string>("getReport") is { Length: > 0 } report) onReport?.Invoke(report);
    }
}
