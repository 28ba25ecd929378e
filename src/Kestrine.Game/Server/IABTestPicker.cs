using System.Collections;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Game.Server;

/// <summary>Lets testers choose their variants before the configuration comes. Only runs with the makers' tools have one.</summary>
public interface IABTestPicker
{
    /// <summary>Ends when the choice has been made and sent.</summary>
    IEnumerator Pick(CMSManager manager);
}
