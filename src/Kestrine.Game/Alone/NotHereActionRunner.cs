using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Alone;

/// <summary>What only phones and their stores do. A tutorial goes on without it.</summary>
sealed class NotHereActionRunner<T> : BaseActionRunner<T> where T : BaseActionTemplate
{
    protected override IEnumerator? RunAction(T action, ActionRequest request) => null;
}
