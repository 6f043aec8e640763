#pragma once

#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"
#include "services/mail_vo.h"

namespace platform {
class CellList;
class RectTransform;
class Text;
} // namespace platform

namespace Tessar {

// A mail in the list.
class UIMailItem : public platform::Component {
public:
    platform::Ref<platform::Text> title, date;
    platform::Ref<platform::SceneObject> chosen, unread; // marks: it is shown; it still holds something
    int Index = 0;                                       // in the list

    void UpdateView(const MailVo& mail);
    void Select();
    FIELDS_OF(UIMailItem, platform::Component, title, date, chosen, unread)
    METHODS(UIMailItem, Select)
};

// The mail box: a list, and the chosen mail with what it holds. It only shows; MailCtrl asks the server and tells it.
// Some of it has no caller yet.
class UIMail : public UIBehaviour {
public:
    platform::Ref<platform::SceneObject> mailPanel, noMailPanel; // with mails, and without any
    platform::Ref<platform::CellList> mails;                     // of UIMailItem
    platform::Ref<platform::RectTransform> content;              // what the list scrolls
    platform::Ref<platform::Text> mailDetailTitle, mailDetailContent;
    platform::Ref<platform::CellList> itemContainer;     // of UIItemGrid: what the mail holds
    platform::Ref<platform::SceneObject> awardGetTipImg; // it was taken
    platform::Ref<platform::SceneObject> deleteBtn, getBtn, oneKeyDeleteBtn, oneKeyGetBtn;
    std::vector<MailVo> datas; // as shown
    int selectIndex = -1;      // -1 for none

    void UpdateView(std::vector<MailVo> mails);               // with the first one chosen
    void UpdateReceived(const std::vector<int64_t>& mailIds); // what they held was taken
    void DeleteMails(const std::vector<int64_t>& mailIds);
    void CheckOneKeyBtns();
    void SetSelect(int index);
    const MailVo* GetMailVo(int64_t mailId) const; // or null

    void Get();
    void Delete();
    void OneKeyGet();
    void OneKeyDelete();
    FIELDS_OF(UIMail, UIBehaviour, mailPanel, noMailPanel, mails, content, mailDetailTitle, mailDetailContent,
              itemContainer, awardGetTipImg, deleteBtn, getBtn, oneKeyDeleteBtn, oneKeyGetBtn)
    METHODS(UIMail, Get, Delete, OneKeyGet, OneKeyDelete)

private:
    void ShowMailDetail(const MailVo& mail);
    const MailVo* Selected() const; // null for none
};

} // namespace Tessar
