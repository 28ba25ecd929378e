namespace Kestrine.Game.Delivery;

/// <summary>Pictures that come from a server and are kept on the device.</summary>
public interface IStreamableImageController
{
    bool IsOnDevice(StreamableImage image);
    /// <summary>Answers with null when there is no such picture.</summary>
    void LoadImage(StreamableImage image, Action<Texture?> onLoaded);
    /// <summary>The texture, or the pending answer, is no longer needed.</summary>
    void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded);
}

/// <summary>Without a server there are none.</summary>
public sealed class NoStreamableImages : IStreamableImageController
{
    public bool IsOnDevice(StreamableImage image) => false;
    public void LoadImage(StreamableImage image, Action<Texture?> onLoaded) => onLoaded(null);
    public void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) { }
}
