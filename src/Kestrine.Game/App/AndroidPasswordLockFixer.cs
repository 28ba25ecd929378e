using Kestrine.Online.Bridge;

namespace Kestrine.Game.App;

/// <summary>Keeps the game's window from covering a phone's lock screen, which would make it impossible to unlock.</summary>
public static class AndroidPasswordLockFixer
{
    const string Flags = "android.view.WindowManager$LayoutParams";

    static bool hasApplied;

    /// <summary>Removes the flags that let the window cover the lock screen. Does nothing after the first call.</summary>
    public static void FixIssue(int errorCodeToUse)
    {
        if (hasApplied || PlatformBridge.CurrentActivity is not { } activity) return;
        hasApplied = true;

        // Runs on the system's UI thread, since no other thread may change the window.
        activity.Call("runOnUiThread", new PlatformListener((_, _) =>
        {
            try
            {
                var window = activity.Call<IPlatformObject>("getWindow");
                var flags = PlatformBridge.FindClass(Flags);
                foreach (var flag in (string[])["FLAG_SHOW_WHEN_LOCKED", "FLAG_ALLOW_LOCK_WHILE_SCREEN_ON"])
                    window?.Call("clearFlags", flags.Call<int>(flag));
            }
            catch (Exception e) { Logger.WarnWithCode(null, errorCodeToUse, "FixAndroidLockingIssue failed:", e.Message); }
            return null;
        }));
    }
}
