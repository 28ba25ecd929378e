namespace Quillon.Base;
internal static class Marker;
