using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Quillon.UI.Console.Plugins;

/// <summary>Covers the console until the password has been entered. The password is saved as a hash.</summary>
public sealed class ZephPasswordEntry : Component
{
    const string SavedPasswordKey = "Zeph_Last_Password", Salt = "zEp4";

    ZephConsole console = null!;
    bool accepted;
    string textEntered = "";

    public string Question { get; set; } = "";
    /// <summary>The password. Empty if none is needed.</summary>
    public string Password { get; set; } = "";
    /// <summary>Whether <see cref="Password"/> is given as a hash.</summary>
    public bool Md5Hashed { get; set; }
    public bool SaveLastPassword { get; set; } = true;
    public bool Accepted => accepted || Password == "" || GetSavedPassword() == (Md5Hashed ? Password : Hash(Password));

    /// <summary>Adds the plugin to the console. Null if there is no console.</summary>
    public static ZephPasswordEntry? RegisterToConsole(string password, string question) => Register(password, question, isHashed: false);
    public static ZephPasswordEntry? RegisterHashedToConsole(string md5, string question) => Register(md5, question, isHashed: true);

    static ZephPasswordEntry? Register(string password, string question, bool isHashed)
    {
        if (!ZephConsole.Exists) return null;
        var entry = ZephConsole.instance!.RegisterPlugin<ZephPasswordEntry>();
        entry.Password = password;
        entry.Question = question;
        entry.Md5Hashed = isHashed;
        entry.OnVisiblityChanged();
        return entry;
    }

    public string? GetSavedPassword() => SaveLastPassword && Prefs.Has(SavedPasswordKey) ? Prefs.GetString(SavedPasswordKey) : null;

    public void SetSavedPassword(string password)
    {
        if (SaveLastPassword) Prefs.SetString(SavedPasswordKey, Hash(password));
    }

    public static string Hash(string text) =>
        Convert.ToHexStringLower(MD5.HashData(MemoryMarshal.AsBytes((Salt + text + Salt).AsSpan())));

    protected override void OnCreated()
    {
        console = Get<ZephConsole>()!;
        console.OnVisiblityChanged += OnVisiblityChanged;
    }

    void OnVisiblityChanged()
    {
        if (console.Visible && !Accepted) console.Gate = Draw;
    }

    void Draw(ImmediateGui gui)
    {
        if (Question != "") gui.Label(Question, Color.White);
        textEntered = gui.Field(textEntered, isSecret: true);
        if (gui.Button(" Cancel ", Color.White))
        {
            textEntered = "";
            console.Visible = false;
            return;
        }
        if ((Md5Hashed ? Hash(textEntered) : textEntered) != Password) return;
        accepted = true;
        SetSavedPassword(textEntered);
        textEntered = "";
        console.Gate = null;
    }
}
