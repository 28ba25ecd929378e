function love.conf(t)
    t.window.width, t.window.height = 720, 1280
end
