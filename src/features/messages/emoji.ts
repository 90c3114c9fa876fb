export const emoji = [
  ...'😀😄😁😂🤣😊😍😘🥰😋😎🤗🤔😅😏😴😌😭😢😤😡😱😳🙄😷🤒🥳🤩🙏👍👎👏👌✌️💪🤝👋🎉🌹💐🎁🎂❤️💔⭐🌞🌧️⚽📚✏️🎒🏫',
].filter(character => character !== '\ufe0f')
