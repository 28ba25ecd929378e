using System.Runtime.InteropServices;

namespace Vantor.Desktop;

/// <summary>
/// Tests the service that shows notifications on a Linux desktop. On some desktops, it never answers. SDL would then wait for 25 seconds,
/// and couldn't send the desktop other requests, such as keeping the screen awake.
/// </summary>
static unsafe partial class NoticeProgram
{
    const string Name = "org.freedesktop.Notifications", Library = "libdbus-1.so.3";

    /// <summary>
    /// Whether the desktop's notification service answers. Also true if there is no such service, since SDL notices that at once.
    /// </summary>
    public static bool Answers()
    {
        try
        {
            var desktop = Connect(0, null);
            if (desktop == 0) return true;

            var question = NewCall(Name, "/org/freedesktop/Notifications", Name, "GetServerInformation");
            var error = stackalloc nint[4]; // a DBusError, which begins with its name
            var answer = Ask(desktop, question, -1, error);
            var fault = Marshal.PtrToStringUTF8(error[0]);

            FreeError(error);
            if (answer != 0) FreeMessage(answer);
            FreeMessage(question);
            Close(desktop);
            Free(desktop);

            return fault is not ("org.freedesktop.DBus.Error.NoReply" or "org.freedesktop.DBus.Error.TimedOut");
        }
        catch (DllNotFoundException) { return true; } // SDL needs this library, too, so it can't wait for the service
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
