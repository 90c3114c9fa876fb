import './styles/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { launch } from './App/launch'
import { steadyGrowingTexts } from './platform/growing-texts'

steadyGrowingTexts()
createApp(App).mount('#app')
void launch()
