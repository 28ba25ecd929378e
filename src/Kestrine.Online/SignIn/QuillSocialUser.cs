namespace Kestrine.Online.SignIn;

public interface IQuillSocialUser
{
    string? id { get; }
    string? displayName { get; }
    SocialPicture? picture { get; }
    string? clide { get; }
}

/// <summary>A user of an external service: the player, or one of their friends there.</summary>
public class QuillSocialUser : IQuillSocialUser
{
    /// <summary>The user's id in the external service.</summary>
    public string? id { get; set; }
    public string? displayName { get; set; }
    public SocialPicture? picture { get; set; }
    /// <summary>The user's account in the game. Null until the server has looked it up.</summary>
    public string? clide { get; set; }
    /// <summary>The token that proves the player's identity to the server. Friends have none.</summary>
    public string? idToken { get; set; }
    public DateTime idTokenExpiry { get; set; } = DateTime.MaxValue;

    public bool IsExpiredOrAboutToExpire() => Time.UtcNow.AddMinutes(1) > idTokenExpiry;

    public override string ToString() =>
        $"{{{nameof(QuillSocialUser)} id={id} name={displayName}{(string.IsNullOrEmpty(idToken) ? " no token" : " has token")}}}";
}
