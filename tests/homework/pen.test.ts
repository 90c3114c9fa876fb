import { calcBethelLine, type Touch } from '../../src/features/homework/pen'
import { expect, test } from '../fixtures'
import { pages } from './pages'

/** Points newest first, each with the distance to the one before it. */
function stroke(...points: [x: number, y: number, time: number][]): Touch[] {
  return points
    .map(([x, y, time], at) => {
      const [beforeX, beforeY] = points[at - 1] ?? [x, y]
      return { x, y, time, dis: Math.hypot(x - beforeX, y - beforeY) }
    })
    .reverse()
}

test('the pen is broad where the hand is slow, and keeps its width where nothing moves', () => {
  const cases: [name: string, line: Touch[], radius: number][] = [
    ['one point draws nothing', stroke([0, 0, 0]), 1],
    // The chord of a first piece is half the way.
    ['quick: 10 ms for a chord of 50', stroke([0, 0, 0], [100, 0, 10]), 1.05],
    ['slow: 3.5 ms and more a unit', stroke([0, 0, 0], [20, 0, 100]), 6],
    ['a tap that waits', stroke([5, 5, 0], [5, 5, 80]), 6],
    ['no way and no time', stroke([5, 5, 0], [5, 5, 0]), 1],
    ['time is read over the last 60 units only', stroke([0, 0, 0], [70, 0, 900], [140, 0, 935]), 1.5],
  ]
  for (const [name, line, radius] of cases)
    expect(calcBethelLine(line, 1).radius, name).toBeCloseTo(radius, 5)
})

test('pieces of a line meet in the middle between its points', () => {
  const [first] = calcBethelLine(stroke([0, 0, 0], [40, 0, 10]), 2).shapes
  const [, last] = calcBethelLine(stroke([0, 0, 0], [40, 0, 10]), 2).shapes
  // Half the old width to each side of the first point.
  expect(first!.start).toEqual({ x: 0, y: -1 })
  const [, , end] = last!.curves[0]!
  expect(end.x).toBe(20)
  const [next] = calcBethelLine(stroke([0, 0, 0], [40, 0, 10], [80, 0, 20]), 2).shapes
  expect(next!.start.x).toBe(20)
})

test('what is written on a picture is saved, and says so when it is not', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.canvas, { image: '/schoolApp/images/homework/sums-1.jpg' })
  const paper = (await app.top.locator('canvas').boundingBox())!
  const { mouse } = app.page
  await app.tap('红色')
  await mouse.move(paper.x + 40, paper.y + 100)
  await mouse.down()
  await mouse.move(paper.x + 200, paper.y + 180, { steps: 8 })
  await mouse.up()
  await app.back()
  await app.toast('当前有修改的内容未提交')
  const saved = app.page.waitForEvent('download')
  await app.tap('完成')
  expect((await saved).suggestedFilename()).toMatch(/\.png$/)
  await app.toast('已成功保存到相册')
  await app.page.evaluate(() => (HTMLCanvasElement.prototype.toBlob = done => done(null)))
  await app.tap('保存')
  await app.toast('保存失败')
})
