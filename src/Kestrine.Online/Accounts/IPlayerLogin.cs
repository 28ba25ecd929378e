namespace Kestrine.Online.Accounts;

/// <summary>Lets the player choose how to log in, and tells the picker.</summary>
public interface IPlayerLogin
{
    void Show(LoginPicker loginPicker);
}
