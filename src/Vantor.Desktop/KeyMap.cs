using SDL;

namespace Vantor.Desktop;

/// <summary>Converts SDL's keys to the engine's: letters by the player's keyboard layout, all other keys by their position.</summary>
static class KeyMap
{
    /// <summary>
    /// Returns the keys that the player's layout has at the positions of A to Z on an English keyboard. Must be called on the window's
    /// thread.
    /// </summary>
    public static Key[] ReadLetters()
    {
        var letters = new Key[Key.Z - Key.A + 1];
        for (var i = 0; i < letters.Length; i++)
        {
            var place = SDL_Scancode.SDL_SCANCODE_A + i;
            var key = From(place, SDL3.SDL_GetKeyFromScancode(place, SDL_Keymod.SDL_KMOD_NONE, key_event: true));
            letters[i] = key == Key.None ? Key.A + (short)i : key;
        }
        return letters;
    }

    public static Key From(SDL_Scancode place, SDL_Keycode written)
    {
        if (written is >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z) return Key.A + (short)(written - SDL_Keycode.SDLK_A);
        if (place is >= SDL_Scancode.SDL_SCANCODE_1 and <= SDL_Scancode.SDL_SCANCODE_9)
            return Key.D1 + (short)(place - SDL_Scancode.SDL_SCANCODE_1);
        if (place is >= SDL_Scancode.SDL_SCANCODE_F1 and <= SDL_Scancode.SDL_SCANCODE_F12)
            return Key.F1 + (short)(place - SDL_Scancode.SDL_SCANCODE_F1);

        return place switch
        {
            SDL_Scancode.SDL_SCANCODE_0 => Key.D0,
            SDL_Scancode.SDL_SCANCODE_ESCAPE or SDL_Scancode.SDL_SCANCODE_AC_BACK => Key.Escape,
            SDL_Scancode.SDL_SCANCODE_RETURN or SDL_Scancode.SDL_SCANCODE_KP_ENTER => Key.Enter,
            SDL_Scancode.SDL_SCANCODE_SPACE => Key.Space,
            SDL_Scancode.SDL_SCANCODE_TAB => Key.Tab,
            SDL_Scancode.SDL_SCANCODE_BACKSPACE => Key.Backspace,
            SDL_Scancode.SDL_SCANCODE_DELETE => Key.Delete,
            SDL_Scancode.SDL_SCANCODE_LEFT => Key.Left,
            SDL_Scancode.SDL_SCANCODE_RIGHT => Key.Right,
            SDL_Scancode.SDL_SCANCODE_UP => Key.Up,
            SDL_Scancode.SDL_SCANCODE_DOWN => Key.Down,
            SDL_Scancode.SDL_SCANCODE_HOME => Key.Home,
            SDL_Scancode.SDL_SCANCODE_END => Key.End,
            SDL_Scancode.SDL_SCANCODE_PAGEUP => Key.PageUp,
            SDL_Scancode.SDL_SCANCODE_PAGEDOWN => Key.PageDown,
            SDL_Scancode.SDL_SCANCODE_LSHIFT or SDL_Scancode.SDL_SCANCODE_RSHIFT => Key.Shift,
            SDL_Scancode.SDL_SCANCODE_LCTRL or SDL_Scancode.SDL_SCANCODE_RCTRL
                or SDL_Scancode.SDL_SCANCODE_LGUI or SDL_Scancode.SDL_SCANCODE_RGUI => Key.Control,
            SDL_Scancode.SDL_SCANCODE_LALT or SDL_Scancode.SDL_SCANCODE_RALT => Key.Alt,
            SDL_Scancode.SDL_SCANCODE_GRAVE => Key.Backquote,
            _ => Key.None,
        };
    }
}
