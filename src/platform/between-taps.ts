/** When the finger came down whose click is still to come. */
let down = -Infinity
addEventListener('pointerdown', () => (down = performance.now()), true)
addEventListener('pointercancel', () => (down = -Infinity), true)
addEventListener('click', () => (down = -Infinity), true)

/** Who presses longer means no tap. */
const longestTap = 300

/** For what comes or moves by itself: it would take the click from what the finger has touched. */
export async function betweenTaps(): Promise<void> {
  while (performance.now() - down < longestTap) await new Promise(passed => setTimeout(passed, 50))
}
