import './styles/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { launch } from './App/launch'

createApp(App).mount('#app')
void launch()
