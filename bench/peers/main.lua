function love.load()
    picture = love.graphics.newImage("picture.png")
    love.graphics.setFont(love.graphics.newFont("rubik-black.ttf", 48))
end

function love.draw()
    love.graphics.draw(picture, 100, 100)
    love.graphics.print("Tap to begin", 100, 600)
end

-- The second update comes right after the first picture was shown.
local updates = 0
function love.update()
    updates = updates + 1
    if updates == 2 then
        print("drawn")
        io.stdout:flush()
        love.event.quit()
    end
end
