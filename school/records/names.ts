const surnames = [
  ...'王李张刘陈杨黄赵周吴徐孙马朱胡郭何林罗高郑梁谢宋唐许韩冯邓曹彭曾肖田董潘袁蔡蒋余于杜叶程魏苏吕丁任卢姚沈钟姜崔谭陆范汪廖石金韦贾夏付方邹熊白孟秦邱侯江尹薛阎段雷龙黎史陶贺毛郝顾龚邵万覃武钱戴严莫孔向常汤',
]

const girls =
  '梓涵 雨桐 欣妍 可馨 诗琪 一诺 语嫣 思远 若溪 佳怡 梦瑶 子萱 芷晴 沐晴 书瑶 静姝 安然 语彤 悦心 心怡 婉清 晨曦 乐瑶 锦瑟 念慈 钰涵 知夏 予安 彤 玥 瑾 瑶 妍 柠 悦 苒'.split(
    ' ',
  )
const boys =
  '浩然 子墨 宇轩 梓豪 俊熙 明哲 亦辰 泽宇 嘉懿 文博 思源 天佑 景行 书言 睿哲 奕辰 子谦 承泽 皓轩 昊天 一鸣 家乐 致远 星宇 沐阳 瑞霖 知行 修远 轩 睿 昊 辰 泽 航 铭 恒'.split(
    ' ',
  )
const women =
  '秀兰 玉梅 晓燕 丽萍 雪梅 春燕 红霞 海燕 淑芬 文静 慧敏 佳慧 亚楠 美玲 晓琳 雅婷 敏 芳 霞 莉 琴 燕 洁 颖'.split(
    ' ',
  )
const men =
  '志强 建国 文斌 海涛 国平 永刚 晓东 立新 振华 少华 俊峰 宏伟 新民 家辉 鹏程 学军 军 勇 斌 涛 磊 鹏 超 辉'.split(
    ' ',
  )

type NameOf = (kind: 'girl' | 'boy' | 'woman' | 'man', surname?: string) => string

/** Full names, none twice, and the same ones for every school that is built. */
export function nameGiver(): NameOf {
  const given = { girl: girls, boy: boys, woman: women, man: men }
  const taken = new Set<string>()
  let state = 20_260_901
  const pick = (list: string[]) => {
    state = (state * 48_271) % 2_147_483_647
    return list[state % list.length]
  }
  return (kind, surname) => {
    for (;;) {
      const name = (surname ?? pick(surnames)) + pick(given[kind])
      if (taken.has(name)) continue
      taken.add(name)
      return name
    }
  }
}
