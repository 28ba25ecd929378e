using System.Runtime.InteropServices;

namespace Vantor.Desktop;

/// <summary>
/// Whatever shows notices on a Linux desktop. Some name one that never answers, which takes 25 seconds to find out. SDL can say nothing else to
/// the desktop meanwhile, and whoever asks it to, to keep the screen awake for example, waits along. So it is asked past SDL.
/// </summary>
static unsafe partial class NoticeProgram
{
    const string Name = "org.freedesktop.Notifications", Library = "libdbus-1.so.3";

    /// <summary>True also where there is none, since that is known at once.</summary>
    public static bool Answers()
    {
        try
        {
            var desktop = Connect(0, null);
            if (desktop == 0) return true;
            var question = NewCall(Name, "/org/freedesktop/Notifications", Name, "GetServerInformation");
            var error = stackalloc nint[4]; // its name comes first
            var answer = Ask(desktop, question, -1, error);
            var fault = Marshal.PtrToStringUTF8(error[0]);
            FreeError(error);
            if (answer != 0) FreeMessage(answer);
            FreeMessage(question);
            Close(desktop);
            Free(desktop);
            return fault is not ("org.freedesktop.DBus.Error.NoReply" or "org.freedesktop.DBus.Error.TimedOut");
        }
        catch (DllNotFoundException) { return true; } // SDL has no other way, either
    }

    [LibraryImport(Library, EntryPoint = "dbus_bus_get_private")]
    private static partial nint Connect(int bus, nint* error);

    [LibraryImport(Library, EntryPoint = "dbus_message_new_method_call", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint NewCall(string program, string path, string group, string method);

    [LibraryImport(Library, EntryPoint = "dbus_connection_send_with_reply_and_block")]
    private static partial nint Ask(nint connection, nint message, int milliseconds, nint* error);

    [LibraryImport(Library, EntryPoint = "dbus_error_free")]
    private static partial void FreeError(nint* error);

    [LibraryImport(Library, EntryPoint = "dbus_message_unref")]
    private static partial void FreeMessage(nint message);

    [LibraryImport(Library, EntryPoint = "dbus_connection_close")]
    private static partial void Close(nint connection);

    [LibraryImport(Library, EntryPoint = "dbus_connection_unref")]
    private static partial void Free(nint connection);
}
