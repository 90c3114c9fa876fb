import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { photographOf } from '../office/photographs'
import type { NewPost } from '../records/circle'
import type { Place } from '../records/types'

/** Who writes: whoever leads the class, grade or school, or the parent at a position. */
type Author = 'leader' | number
type Text = [by: Author, text: string, pictures?: string]

/** Newest first; a picture with an ending is a file as it is. */
const grade3class1: Text[] = [
  [
    'leader',
    '运动会圆满结束！\n4×100 接力第二名，拔河第一名，每个孩子都拼尽了全力。谢谢到场加油的爸爸妈妈们。',
    'sports-1 sports-2 sports-3 football-1 football-2 autumn-1 autumn-2 lake-1 lunch-1',
  ],
  [0, '今天自己系好了鞋带，还帮弟弟系了一双。小小的进步，记录一下～', 'library-2'],
  ['leader', '“我眼中的秋天”作文已经批改完，有几篇写得特别动人，明天在班里读给大家听。'],
  [1, '周末带沐阳去看了秋叶，捡回来一袋子，准备做书签。谁家想一起做？', 'autumn-1 autumn-3'],
  ['leader', '火山喷发实验成功！小苏打加白醋，孩子们问了二十多个“为什么”。', 'laboratory-1 laboratory-2'],
  ['leader', '本周的英文歌，请孩子在家跟着唱两遍。', 'song.mp3'],
  ['leader', '新书到啦，图书角又多了三十本。欢迎孩子们每天借一本回家。', 'library-1'],
  [4, '谢谢值日的小朋友把孩子落下的水杯送到门卫室！'],
  ['leader', '走廊画展开幕，欢迎家长接孩子时来看看。', 'paintings-1 paintings-2'],
  [7, '有没有周六上午一起踢球的？我们在南门小操场，九点。', 'football-1'],
  ['leader', '种植园的萝卜发芽了，浇水小队立了大功。', 'garden-1 garden-2'],
  ['leader', '中秋灯会，孩子们自己做的灯笼比月亮还亮。', 'lanterns-1 lanterns-2'],
  [9, '第一次参加围棋赛，输了三盘赢了一盘，回家路上一直在讲赢的那盘。', 'chess-1'],
  ['leader', '新学期第一天，三十六张笑脸都到齐了。', 'library-1 stage-2'],
]

const grade3class2: Text[] = [
  ['leader', '合唱排练进入最后一周，孩子们的和声越来越稳。', 'stage-1'],
  [0, '书瑶今天当了小老师，给全家讲了一遍分数。', 'paintings-2'],
  ['leader', '课间的走廊安静多了，为二班点赞。'],
  [3, '捡到一件蓝色外套，已经放在失物招领处。'],
  ['leader', '秋游归来，一个都不少，一张垃圾都没留下。', 'lake-1 lake-2 autumn-2'],
  ['leader', '班级公约由孩子们自己写好、自己签名，贴在门口了。'],
]

const grade1class1: Text[] = [
  ['leader', '入学第八周，小朋友们已经会自己整理书包了。请家长晚上只看不动手。', 'library-1'],
  [0, '致远学会写自己的名字啦，三个字占了一整页。', 'paintings-2'],
  ['leader', '今天的午餐光盘率 100%，食堂阿姨都夸我们。', 'lunch-1'],
  [2, '请问拼音卡片是每天都要带吗？'],
  ['leader', '认识秋天：每人捡一片最喜欢的叶子，说一句话。', 'autumn-1 autumn-2 autumn-3 garden-2'],
  ['leader', '第一次用水彩，手上、脸上、纸上都是颜色。', 'paintings-1'],
  ['leader', '跑道上的第一次冲刺，有人笑着跑，有人哭着跑，都跑到了终点。', 'sports-3'],
]

const kindergarten1: Text[] = [
  ['leader', '今天我们认识了种子。每个小朋友种下一颗，回家可以问问他们种的是什么。', 'garden-1 garden-2'],
  [0, '乐瑶回家第一句话：我的种子会变成南瓜！'],
  ['leader', '午睡前的小音乐会。', 'stage-2'],
  ['leader', '自己盛饭、自己收碗，大班的孩子就是不一样。', 'lunch-1'],
  [2, '谢谢老师帮孩子缝好了扣子。'],
  ['leader', '户外时间，风有点大，笑声更大。', 'lake-1 football-2'],
]

const grade3: Text[] = [
  ['leader', '足球课的一分钟：孩子们学会了带球绕杆。', 'football.mp4'],
  ['leader', '跳绳达标率 97%，还差两个小朋友，我们一起等他们。', 'sports-2'],
]

const wholeSchool: Text[] = [
  ['leader', '校园里的桂花开了。放学时请放慢脚步，陪孩子闻一闻。', 'autumn-3'],
  ['leader', '感谢今早在南门护学的二十位家长志愿者。'],
  ['leader', '科技节海选作品正在大厅展出，欢迎参观。', 'laboratory-1 paintings-1'],
]

/** A term's posts in every class where visitors sign in, oldest first. */
export function firstPosts(office: Office): NewPost[] {
  const { classes, directory } = office
  const now = dayjs(office.now())
  const places: [Place, Text[]][] = [
    [{ schoolId: classes.grade3class1.schoolId }, wholeSchool],
    [{ schoolId: classes.grade3class1.schoolId, gradeNum: 3 }, grade3],
    [classes.grade3class1, grade3class1],
    [classes.grade3class2, grade3class2],
    [classes.grade1class1, grade1class1],
    [classes.kindergarten1, kindergarten1],
  ]

  const posts = places.flatMap(([place, texts], row) => {
    const { gradeNum, classId } = place
    const parents = directory.parentsOf(place)
    const [leader] = directory.holders(classId ? 'classTeacher' : gradeNum ? 'gradeLeader' : 'head', place)

    return texts.map(([by, text, pictures = ''], index) => ({
      author: by === 'leader' ? leader! : parents[by]!,
      text,
      files: pictures.split(' ').filter(Boolean).map(fileOf),
      time: timeOf(now, index, row),
      audience: [
        ...office.audience.children(place),
        ...(isForStaff(by, place) ? office.audience.staff(place) : []),
      ],
      likes: parents.filter((_, at) => (at * 7 + index * 5 + row) % 13 === 0).slice(0, 9),
      reads: 12 + ((index * 17 + row * 5) % 40),
    }))
  })
  return posts.sort((a, b) => a.time.localeCompare(b.time))

  function fileOf(name: string) {
    const fileUrl = name.includes('.') ? `/schoolApp/images/circle/${name}` : photographOf(name)
    return {
      id: office.nextId(),
      fileName: name === 'song.mp3' ? '小星星' : fileUrl.split('/').at(-1)!,
      fileUrl,
    }
  }
}

/** Teachers read what families write, and what is meant for the whole school. */
function isForStaff(by: Author, { gradeNum, classId }: Place): boolean {
  return by !== 'leader' || !(gradeNum ?? classId)
}

/** The newest of a class is fresh, the others are of the afternoons before. */
function timeOf(now: dayjs.Dayjs, index: number, row: number): string {
  if (!index) return now.subtract(25 + 35 * row, 'minute').format('YYYY-MM-DD HH:mm:ss')
  const minute = String((index * 23 + row * 11) % 60).padStart(2, '0')
  return now
    .subtract(1 + Math.floor((index - 1) * 2.5) + (row % 2), 'day')
    .format(`YYYY-MM-DD 16:${minute}:00`)
}
